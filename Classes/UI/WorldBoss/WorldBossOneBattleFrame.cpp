/*
 * Runs one screen in two modes, picked by the game state: before the battle the player arranges a
 * town plan, during it he sees the waves, the clock and the button to end it. `Refresh` switches
 * between the modes and begins the battle when its course hasn't begun yet. The plan lives in
 * `WorldBossOnePlayer`: the button handlers change it there, and `showPlan` reads it back onto the
 * controls. In the battle, `ShowLegionWave` and `SetMonsterTime` set the wave and the clock, and
 * `RequestFinishBattle` takes the course from `Fights` to `Over`.
 */
#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/WorldBossOneScene.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextTrain = 53,
    TextPlan = 34404,
    TextNowDefault = 34443,
    TextWave = 110060,
    TextNextWave = 110062,
    TextNothingLaid = 110122
};
enum Phase { Fights = 1, Over = 2 };  // phases of the battle

// What the player can do with the chosen building. Each action has a button.
enum class Action { Explain, PutBack, PostOnPorch, PostInCarvedPost, SetCrew, Train, SelectRow, TurnRow };
struct ActionButton {
    Action action;
    const char* control;
    uint32_t text;
    std::string path() const { return std::string("EditCanvas.ButtomCanvas.") + control; }
};
constexpr ActionButton buttons[] = {{Action::Explain, "InfoBtn", Texts::About},
                                    {Action::PutBack, "DelBtn", Texts::Clear},
                                    {Action::PostOnPorch, "HeroInBtn", Texts::PostHero},
                                    {Action::PostInCarvedPost, "BindHeroTotemBtn", Texts::PostHero},
                                    {Action::SetCrew, "BindHeroBtn", Texts::Crew},
                                    {Action::Train, "DraughtBtn", TextTrain},
                                    {Action::SelectRow, "SelectRowBtn", Texts::WholeRow},
                                    {Action::TurnRow, "RotateRowBtn", Texts::Turn}};

WorldBossOnePlayer& town() { return *GetWorldBossOnePlayer(); }
bool isBattle() { return GameLogic::Instance()->GetState() == StateWorldBossBattle; }

WorldBossOneScene* scene() {
    return SceneManager::GetInstance()->FindScene<WorldBossOneScene>(SceneKind::WorldBoss);
}

Building* chosen() { return town().pickedBuilding(); }

// Decides which buttons `showActions` offers. For a hedge wall, `SelectRow` and `TurnRow` exclude
// each other: the first is offered until the row is picked, then the second takes its place.
bool isPossible(Action action, const Building& building) {
    switch (action) {
        case Action::Explain:
        case Action::PutBack: return true;
        case Action::PostOnPorch: return building.isA(HouseKind::HeroPorch);
        case Action::PostInCarvedPost: return building.isA(HouseKind::CarvedPost);
        case Action::SetCrew: return building.takesCrew();
        case Action::Train: return building.isA(HouseKind::DrillYard);
        case Action::SelectRow: return building.isA(HouseKind::HedgeWall) && !town().IsPickedRow();
        case Action::TurnRow: return building.isA(HouseKind::HedgeWall) && town().IsPickedRow();
    }
    return false;
}

void run(Action action) {
    Building* building = chosen();
    // The building is looked up at the time of the tap, since the choice may have changed after
    // the buttons were shown. Without a building or a scene the tap does nothing.
    if (!building || !scene()) return;
    const ScreenTarget target{.building = building->GetID()};
    switch (action) {
        case Action::Explain:
            return BuildUpgradeFrame::Instance()->Show(building, BuildUpgradeFrame::Information);
        case Action::PutBack: return town().RemoveBuilding(building);
        case Action::PostOnPorch: return Screens::show("HeroSiteFrame", target);
        case Action::PostInCarvedPost: return Screens::show("HeroTotemFrame", target);
        case Action::SetCrew: return Screens::show("HeroTowerFrame", target);
        case Action::Train: return Screens::show("BarracksFrame", target);
        case Action::SelectRow: return scene()->SelectAllWall();
        case Action::TurnRow: scene()->RotateSelected(); return;
    }
}

// Begins the battle, or tells the player why it can't begin.
void attack() {
    if (!scene()) return;
    // Comes before the checks, so that they judge the town as it is after the move has ended.
    scene()->NodeMoveEnd(false);
    // `whyNotNow` returns the id of a text with the reason, or 0 if nothing stands in the way. The
    // checks go from the general to the particular: the time, an empty town, then buildings left
    // in the box. The last one opens an alert instead of a message, and the attack isn't started
    // here.
    if (const uint32_t why = WorldBossMgr::Instance()->whyNotNow(WBLegion)) return say(why);
    if (!town().laid()) return say(TextNothingLaid);
    if (town().store().count()) return AlertFrame::Instance()->Show(AlertBossTownIncomplete);
    town().AttackWorldBossMonster();
}

}  // namespace

WorldBossOneBattleFrame::WorldBossOneBattleFrame()
    : BaseFrame("WorldBossOneBattle.xml"),
      m_course(
          {// `SetMonsterTime` sets the seconds until each wave.
           {.id = Fights, .seconds = 1, .tip = TextNextWave, .showsSpeedButton = true},
           // If no result arrives, the player can leave after five seconds.
           {.id = Over, .seconds = 5, .showsClock = false}},
          WholeSeconds) {
    m_course.fast = true;
}

void WorldBossOneBattleFrame::_initUI() {
    BaseFrame::_initUI();
    const std::string edit = "EditCanvas.";
    m_box.attach(this, get<D_ListBox>(edit + "CanvasBuild.ListBoxBuild"),
                 [](int key) { town().choose(key); });
    m_planned.attach(get(edit + "CanvasProtector"));
    m_guardian.attach(get("CanvasProtector"));
    m_course.attach(*layout());
    for (const ActionButton& button : buttons)
        onClick(button.path(), [action = button.action] { run(action); });
    onClick("BtnClose", [this] { leave(); });
    onClick(edit + "BtnRest", [] { AlertFrame::Instance()->Show(AlertClearBossTown); });
    onClick(edit + "BtnAttr", [] { attack(); });
    const std::pair<const char*, int> arrows[] = {{"TopCanvas.PreImg", -1}, {"TopCanvas.NextImg", 1}};
    for (auto [button, way] : arrows)
        onClick(edit + button, [way = way] {
            // The open plan is saved before another one replaces it. The new index is passed on
            // without a check: the left arrow asks for -1 when plan 0 is open, so `LoadMapByIndex`
            // has to decide what happens at the ends.
            town().SaveMap();
            town().LoadMapByIndex(town().layoutIndex() + way);
        });
    onClick(edit + "TopCanvas.IsDefaultCanvas", [] {
        if (town().makeDefault()) say(TextNowDefault);
    });
    onClick("BattleCanvas.BtnBattleEnd", [this] {
        // The button has two uses. During `Fights` it ends the battle. In `Over` it does nothing
        // for five seconds, because `RequestFinishBattle` returns when the battle no longer runs;
        // once the clock has reached 0, it takes the player home without a result.
        const bool unanswered = m_course.phase() == Over && m_course.secondsLeft() <= 0;
        if (unanswered)
            Battles::home("WorldBossFrame");
        else
            RequestFinishBattle();
    });
}

void WorldBossOneBattleFrame::_setText() {
    BaseFrame::_setText();
    setText("EditCanvas.BtnRest.Label", Texts::StartAgain);
    setText("EditCanvas.BtnAttr.Label", Texts::Fight);
    setText("EditCanvas.TopCanvas.IsDefaultCanvas.Label", Texts::InUse);
    setText("BattleCanvas.BtnBattleEnd.Label", Texts::EndFight);
    for (const ActionButton& button : buttons) setText(button.path() + ".NameLabel", button.text);
}

void WorldBossOneBattleFrame::_initData() {
    BaseFrame::_initData();
    // The course must be back at `NotBegun` and the map must exist before `Refresh`, which tests
    // the phase and reads the plan.
    m_course.reset();
    town().CreateWorldBossOneMap();
    Refresh();
}

void WorldBossOneBattleFrame::Close(bool animated) {
    m_course.reset();
    BaseFrame::Close(animated);
}

void WorldBossOneBattleFrame::Refresh() {
    if (!IsShow()) return;
    const bool edits = !isBattle();
    for (const char* part : {"EditCanvas", "BtnClose"}) show(part, edits);
    for (const char* part : {"BattleCanvas", "CanvasProtector"}) show(part, !edits);
    if (edits) {
        m_course.reset();
        showPlan();
    } else if (m_course.phase() == BattleCourse::NotBegun) {
        // Only the first refresh of a battle gets here. Later ones find the phase `Fights` or
        // `Over`, so they don't set the wave and the clock back.
        beginBattle();
    }
}

// --- The plan

void WorldBossOneBattleFrame::showPlan() {
    m_box.show(town().store());
    show("EditCanvas.CanvasBuild", town().store().count() > 0);  // an empty box would only hide the town
    m_planned.show(town().GetBattleHeros(), StateWorldBossBattle);
    // The index counts from 0, the player from 1: layout 0 is shown as plan 1.
    setText("EditCanvas.TopCanvas.LabelName", formatText(GetTextInfo(TextPlan), town().layoutIndex() + 1));
    show("EditCanvas.TopCanvas.IsDefaultCanvas.TickImg", town().isDefault());
    // Any reason, as a text id other than 0, turns the picture gray. The button can still be
    // tapped then, and `attack` tells the reason.
    get<D_Image>("EditCanvas.BtnAttr.BkImg")->SetGray(WorldBossMgr::Instance()->whyNotNow(WBLegion));
    // These controls are enabled again only by another call of this method, so a refresh has to
    // follow when the waiting ends.
    for (const char* part :
         {"EditCanvas.CanvasBuild", "EditCanvas.BtnAttr", "EditCanvas.BtnRest", "BtnClose"})
        get(part)->SetEnabled(!town().IsWaiting());
    showActions();
}

// Shows the name of the chosen building, and the buttons for it. They move up when it has just been chosen.
void WorldBossOneBattleFrame::showActions() {
    const Building* building = chosen();
    const int32_t id = building ? building->GetID() : 0;
    // Compares ids, with 0 for no building. Picking the row of a wall changes its buttons but not
    // the id, so they are swapped without moving up. If building 7 is dropped, shown as 0, and
    // then chosen again, it counts as new.
    const bool isNew = id != m_actionsFor;
    m_actionsFor = id;
    show("EditCanvas.ButtomCanvas", building);
    if (!building) return;
    setText("EditCanvas.ButtomCanvas.ButtomTitleLabel",
            formatText(GetTextInfo(Texts::NameAndLevel),
                       GetTextInfo(uint32_t(building->GetBuildInfo()->NameId)), int(building->GetLvl())));
    std::vector<D_Control*> shown;
    for (const ActionButton& button : buttons) {
        D_Control* control = get(button.path());
        // Each button is hidden first, so that none is left over from the building chosen before.
        // Those that fit are passed on in the order of the table.
        control->setVisible(false);
        if (isPossible(button.action, *building)) shown.push_back(control);
    }
    ButtonRow::show(shown, isNew);
}

void WorldBossOneBattleFrame::leave() {
    // Saves first, while the plan is still the one on the screen.
    town().SaveMap();
    Close();
    Battles::home("WorldBossFrame");
    Screens::show("WorldBossActivityOneFrame");
}

// --- The battle

void WorldBossOneBattleFrame::beginBattle() {
    m_course.enter(Fights);
    m_wave = 0;  // the first wave hasn't arrived yet
    // Shows wave 1 although `m_wave` is 0: the label names the wave the clock is counting down to.
    setText("BattleCanvas.LabelBattleId", formatText(GetTextInfo(TextWave), 1));
    m_guardian.show(town().GetBattleHeros(), StateWorldBossBattle);
    // Has to follow `enter`, which begins the phase with the one second from the constructor.
    // Without waves in the table that second stays.
    if (const auto& waves = worldTables().worldBossLegions(); !waves.empty())
        SetMonsterTime(waves.front().Frame);
}

// Turns to `BattleClosed` as soon as the course is `Over`, even while the screen is still open and
// waits for the result.
E_BattleStatus WorldBossOneBattleFrame::GetStatus() const {
    return IsShow() && isBattle() && m_course.phase() == Fights ? BattleRuns : BattleClosed;
}

bool WorldBossOneBattleFrame::awaitsResult() const {
    // A battle can be over in two ways: the player ended it, which sets `Over`, or the processor
    // came to its end while the course is still at `Fights`.
    return IsShow() && isBattle() && (m_course.phase() == Over || SceneBattleProcessor::Instance()->IsEnd());
}

void WorldBossOneBattleFrame::ShowLegionWave(uint16_t wave) {
    m_wave = wave;
    setText("BattleCanvas.LabelBattleId", formatText(GetTextInfo(TextWave), m_wave));
}

void WorldBossOneBattleFrame::SetMonsterTime(int frames) {
    // Twice `FramesASecond` frames give 2 seconds; a negative number of frames gives 0.
    m_course.setSecondsLeft(std::max(float(frames) / battle::FramesASecond, 0.f));
}

void WorldBossOneBattleFrame::Update(float seconds) {
    if (IsShow() && isBattle()) m_course.update(seconds);
}

// Ends the battle, even if attackers are left. The damage so far counts, and the answer opens the report.
void WorldBossOneBattleFrame::RequestFinishBattle() {
    // Lets the battle be ended only once: after `enter(Over)` the status is `BattleClosed`, and a
    // second call returns here. `Over` is entered before `EndBattle`, so whatever that call sets
    // off already finds the battle closed.
    if (GetStatus() != BattleRuns) return;
    GetMainPlayer()->FinishAttack();
    m_course.enter(Over);
    SceneBattleProcessor::Instance()->EndBattle();
}
