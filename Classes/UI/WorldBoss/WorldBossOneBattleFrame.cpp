#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"

#include "Classes/Battle/SceneBattleInterface.h"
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
enum { Fights = 1, Over = 2 };

enum Tip {
    Info = 1,
    PutBack = 2,
    Tower = 3,
    Porch = 4,
    Barracks = 5,
    SelectRow = 6,
    RotateRow = 7,
    Post = 8
};
struct TipButton {
    Tip kind;
    const char* control;
    uint32_t text;
};
constexpr TipButton tips[] = {{Info, "InfoBtn", Texts::About},
                              {PutBack, "DelBtn", Texts::Clear},
                              {Porch, "HeroInBtn", Texts::PostHero},
                              {Post, "BindHeroTotemBtn", Texts::PostHero},
                              {Tower, "BindHeroBtn", Texts::Crew},
                              {Barracks, "DraughtBtn", TextTrain},
                              {SelectRow, "SelectRowBtn", Texts::WholeRow},
                              {RotateRow, "RotateRowBtn", Texts::Turn}};

WorldBossOnePlayer& town() { return *GetWorldBossOnePlayer(); }
bool fights() { return GameLogic::Instance()->GetState() == StateWorldBossBattle; }

WorldBossOneScene* scene() {
    return SceneManager::GetInstance()->FindScene<WorldBossOneScene>(SceneKind::WorldBoss);
}

Building* chosen() {
    GameObject* picked = town().GetPickedObject();
    return picked && picked->GetType() == ObjectBuilding ? static_cast<Building*>(picked) : nullptr;
}

bool has(Tip tip, const Building& building) {
    switch (tip) {
        case Info:
        case PutBack: return true;
        case Porch: return building.isA(HouseKind::HeroPorch);
        case Post: return building.isA(HouseKind::CarvedPost);
        case Tower: return building.takesCrew();
        case Barracks: return building.isA(HouseKind::DrillYard);
        case SelectRow: return building.isA(HouseKind::HedgeWall) && !town().IsPickedRow();
        case RotateRow: return building.isA(HouseKind::HedgeWall) && town().IsPickedRow();
    }
    return false;
}

}  // namespace

WorldBossOneBattleFrame::WorldBossOneBattleFrame()
    : BaseFrame("WorldBossOneBattle.xml"),
      m_course({{.id = Fights, .seconds = 1, .tip = TextNextWave, .fights = true},
                // If no result arrives, the player can leave after five seconds.
                {.id = Over, .seconds = 5, .timed = false}},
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
    for (const TipButton& button : tips)
        onClick(edit + "ButtomCanvas." + button.control, [this, kind = button.kind] { tip(kind); });
    onClick("BtnClose", [this] { leave(); });
    onClick(edit + "BtnRest", [] { AlertFrame::Instance()->Show(AlertClearBossTown); });
    onClick(edit + "BtnAttr", [this] { attack(); });
    const std::pair<const char*, int> ways[] = {{"TopCanvas.PreImg", -1}, {"TopCanvas.NextImg", 1}};
    for (auto [button, way] : ways)
        onClick(edit + button, [way = way] {
            town().SaveMap();
            town().LoadMapByIndex(town().layoutIndex() + way);
        });
    onClick(edit + "TopCanvas.IsDefaultCanvas", [] {
        if (town().makeDefault()) say(TextNowDefault);
    });
    onClick("BattleCanvas.BtnBattleEnd", [this] {
        const bool unanswered = m_course.phase() == Over && m_course.left() <= 0;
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
    for (const TipButton& button : tips)
        setText(std::string("EditCanvas.ButtomCanvas.") + button.control + ".NameLabel", button.text);
}

void WorldBossOneBattleFrame::_initData() {
    BaseFrame::_initData();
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
    const bool edits = !fights();
    for (const char* part : {"EditCanvas", "BtnClose"}) show(part, edits);
    for (const char* part : {"BattleCanvas", "CanvasProtector"}) show(part, !edits);
    if (edits) m_course.reset();
    if (!edits && m_course.phase() == BattleCourse::NotBegun) {
        m_course.enter(Fights);
        m_wave = 0;  // the first wave hasn't arrived yet
        setText("BattleCanvas.LabelBattleId", formatText(GetTextInfo(TextWave), 1));
        m_guardian.show(town().GetBattleHeros(), StateWorldBossBattle);
        if (const auto& waves = worldTables().worldBossLegions(); !waves.empty())
            SetMonsterTime(waves.front().Frame);
    }
    if (!edits) return;
    m_box.show(town().store());
    show("EditCanvas.CanvasBuild", town().store().count() > 0);  // an empty box would only hide the town
    m_planned.show(town().GetBattleHeros(), StateWorldBossBattle);
    setText("EditCanvas.TopCanvas.LabelName", formatText(GetTextInfo(TextPlan), town().layoutIndex() + 1));
    show("EditCanvas.TopCanvas.IsDefaultCanvas.TickImg", town().isDefault());
    get<D_Image>("EditCanvas.BtnAttr.BkImg")->SetGray(WorldBossMgr::Instance()->whyNotNow(WBLegion));
    for (const char* part :
         {"EditCanvas.CanvasBuild", "EditCanvas.BtnAttr", "EditCanvas.BtnRest", "BtnClose"})
        get(part)->SetEnabled(!town().IsWaiting());
    showTips();
}

// --- The chosen building

void WorldBossOneBattleFrame::showTips() {
    const Building* building = chosen();
    const bool isNew = std::exchange(m_tipsFor, building ? building->GetID() : 0) != m_tipsFor;
    show("EditCanvas.ButtomCanvas", building);
    if (!building) return;
    setText("EditCanvas.ButtomCanvas.ButtomTitleLabel",
            formatText(GetTextInfo(Texts::NameAndLevel),
                       GetTextInfo(uint32_t(building->GetBuildInfo()->NameId)), int(building->GetLvl())));
    m_tips.clear();
    for (const TipButton& button : tips) {
        D_Control* control = get(std::string("EditCanvas.ButtomCanvas.") + button.control);
        control->setVisible(false);
        if (has(button.kind, *building)) m_tips.push_back(control);
    }
    ButtonRow::show(m_tips, isNew);
}

void WorldBossOneBattleFrame::tip(int kind) {
    Building* building = chosen();
    if (!building || !scene()) return;
    const ScreenTarget target{.building = building->GetID()};
    switch (Tip(kind)) {
        case Info: return BuildUpgradeFrame::Instance()->Show(building, BuildUpgradeFrame::Information);
        case PutBack: return town().RemoveBuilding(building);
        case Tower: return Screens::show("HeroTowerFrame", target);
        case Porch: return Screens::show("HeroSiteFrame", target);
        case Post: return Screens::show("HeroTotemFrame", target);
        case Barracks: return Screens::show("BarracksFrame", target);
        case SelectRow: return scene()->SelectAllWall();
        case RotateRow: scene()->RotateSelected(); return;
    }
}

// --- The buttons beside the map

void WorldBossOneBattleFrame::attack() {
    if (!scene()) return;
    scene()->NodeMoveEnd(false);
    if (const uint32_t why = WorldBossMgr::Instance()->whyNotNow(WBLegion)) return say(why);
    if (!town().laid()) return say(TextNothingLaid);
    if (town().store().count()) return AlertFrame::Instance()->Show(AlertBossTownIncomplete);
    town().AttackWorldBossMonster();
}

void WorldBossOneBattleFrame::leave() {
    town().SaveMap();
    Close();
    Battles::home("WorldBossFrame");
    Screens::show("WorldBossActivityOneFrame");
}

// --- The battle

E_BattleStatus WorldBossOneBattleFrame::GetStatus() const {
    return IsShow() && fights() && m_course.phase() == Fights ? BattleRuns : BattleClosed;
}

bool WorldBossOneBattleFrame::awaitsResult() const {
    return IsShow() && fights() && (m_course.phase() == Over || SceneBattleProcessor::Instance()->IsEnd());
}

void WorldBossOneBattleFrame::ShowLegionWave(uint16_t wave) {
    m_wave = wave;
    setText("BattleCanvas.LabelBattleId", formatText(GetTextInfo(TextWave), m_wave));
}

void WorldBossOneBattleFrame::SetMonsterTime(int frames) {
    constexpr float framesASecond = 30;
    m_course.set(std::max(float(frames) / framesASecond, 0.f));
}

void WorldBossOneBattleFrame::Update(float seconds) {
    if (IsShow() && fights()) m_course.update(seconds);
}

// Ends the battle, even if attackers are left. The damage so far counts, and the answer opens the report.
void WorldBossOneBattleFrame::RequestFinishBattle() {
    if (GetStatus() != BattleRuns) return;
    GetMainPlayer()->FinishAttack();
    m_course.enter(Over);
    SceneBattleProcessor::Instance()->EndBattle();
}
