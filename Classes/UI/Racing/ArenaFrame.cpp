#include "Classes/UI/Racing/ArenaFrame.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/Partner/ShareExit.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

enum : uint32_t { TextRank = 31227, TextOwnSide = 31498, TextTheirSide = 31499, TextPlaceThem = 34550 };
constexpr float PlacingTime = 30, RaceTime = 180;  // seconds
constexpr bool ShowsResult = true;

const T_NobilityInfo* titleFor(int64_t power) {
    return itemTables().GetNobilityInfoByBattlePower(int32_t(power));
}

// Returns the beginning of the paths of a side's controls. The attacker is shown at the left.
std::string panelOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? "CanvasTop.CanvasPlayer_1." : "CanvasTop.CanvasPlayer_2.";
}

}  // namespace

ArenaFrame::ArenaFrame()
    : BaseFrame("arena.xml"),
      m_course({{.id = DefenceIsPlaced, .showsClock = false},
                {.id = AttackIsPlaced, .seconds = PlacingTime, .then = [this] { StartFight(); }},
                {.id = Fights,
                 .seconds = RaceTime,
                 .begins = [this] { fight(); },
                 // When the time is over, the attacker has won only if the defender has no building left.
                 .then = [] { SceneArenaInterface::Instance()->EndBattle(ShowsResult); }},
                {.id = Over, .showsClock = false},
                {.id = Replays, .seconds = RaceTime}}) {}

void ArenaFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    m_placedGuardian.attach(get("CanvasProtector_Edit"));
    m_guardian.setVisible(false);
    find(m_bar, "CanvasHero.ListBoxHero");
    for (const char* exit : {"CloseImg", "CanvasExit", "CanvasWinFlag.CanvasReportExit"})
        onClick(exit, [this] { leave(); });
    attachShareExit(
        this, get<D_Canvas>("CanvasWinFlag.VelmoraCanvs"), [this] { leave(); }, [this] { tellFriend(); });
    show("CanvasWinFlag.VelmoraCanvs", false);
    show("CanvasExit", false);
    m_barY = get("CanvasHero")->getPositionY();
    m_besideSave = get("CanvasRest");
    onClick("CanvasRest", [this] { takeAllBack(); });
    onClick("CanvasCheck", [this] { CheckFormation(); });
    onClick("CanvasTop.CanvasStart", [this] { m_placed.empty() ? say(TextPlaceThem) : StartFight(); });
}

void ArenaFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasCheck.Label", Texts::Save);
    setText("CanvasRest.Label", Texts::ClearAll);
    setText("CanvasTop.CanvasStart.Label", Texts::FightNow);
    for (const char* exit : {"CanvasExit.Label", "CanvasWinFlag.CanvasReportExit.Label"})
        setText(exit, Texts::Leave);
    setText("CanvasWinFlag.CanvasCenter.CanvasRank.LabelTitle", TextRank);
    setText("CanvasWinFlag.CanvasLeft.LabelTitle", TextOwnSide);
    setText("CanvasWinFlag.CanvasRight.LabelTitle", TextTheirSide);
    setText("CanvasTop.LabelTip", TextPlaceThem);
}

ArenaScene* ArenaFrame::green() {
    return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
}

bool ArenaFrame::isFriend() const { return GameLogic::Instance()->GetState() == StateFriendRacing; }

// --- Opening the screen

void ArenaFrame::Show(E_ARANA_STATUS status) {
    m_placed.clear();
    m_camera.reset();
    m_own.clear(), m_theirs.clear();
    m_chosen = Nobody;
    m_begins.release();
    m_replays = status == Replays;
    m_enemy = {};
    if (status == AttackIsPlaced)
        m_enemy = isFriend() ? playerRacing->friendInfo.enemy : playerRacing->GetRacingEnemyInfo();
    m_practice = m_enemy.rank == NewRacingEnemyInfo::Practice;
    BaseFrame::Show();
    m_shine.stop();
    SceneArenaInterface::Instance()->screen = this;
    RacingFrame::Instance()->Close();

    showControls(status);
    m_course.reset();
    m_course.enter(status);
    showSides();
    if (ArenaScene* map = green()) {
        map->SetHeroBaseVisible(mapSideOf(CampAttacker), status == AttackIsPlaced);
        map->SetHeroBaseVisible(mapSideOf(CampDefender), status == DefenceIsPlaced);
        constexpr float atOnce = 0;
        if (status == DefenceIsPlaced) map->CameraMoveToRight(atOnce);
        if (m_replays) map->PlayMapNode();
    }
    if (!m_replays) fillBar();
}

void ArenaFrame::showControls(E_ARANA_STATUS status) {
    constexpr int fullBar = 1;
    for (auto camp : {CampAttacker, CampDefender}) InitArenaProgressMax(camp, fullBar);
    show("CanvasWinFlag", false);
    show("CanvasProtector", false);
    m_placedGuardian.setVisible(!m_replays);
    show("CloseImg", status == DefenceIsPlaced);
    show("CanvasExit", m_replays);
    show("CanvasCheck", status == DefenceIsPlaced);
    enable("CanvasCheck", false);
    show("CanvasRest", !m_replays);
    auto* bar = get("CanvasHero");
    bar->stopActions();
    bar->setPositionY(m_barY);
    bar->setVisible(!m_replays);
    // "Clear all" is beside "Save"; without that button it is in the middle.
    auto* clearAll = get("CanvasRest");
    const float middle = (layout()->Width() - clearAll->Width()) / 2.f;
    clearAll->setPosition(status == DefenceIsPlaced ? m_besideSave.x() : middle, clearAll->getPosition().y);
    show("CanvasTop");
    show("CanvasTop.CanvasStart", status == AttackIsPlaced);
    show("CanvasTop.LabelTip", status == DefenceIsPlaced);
    show("CanvasTop.CanvasTime", status != DefenceIsPlaced);
}

void ArenaFrame::showSides() {
    const std::string own = GetMainPlayer()->GetName();
    const bool hasAttacker = m_course.phase() != DefenceIsPlaced;
    show("CanvasTop.CanvasPlayer_1", hasAttacker);
    if (!hasAttacker) {
        showSide(CampAttacker, "", nullptr);
        showSide(CampDefender, own, nullptr);
    } else if (m_replays) {
        const E_Game_Camp_State ownCamp = RacingFrame::Instance()->ownCampInReport();
        showSide(ownCamp, own, nullptr);
        showSide(enemyOf(ownCamp), text(RacingFrame::Instance()->GetRacingReportInfo().name), nullptr);
    } else {
        showSide(CampAttacker, own, titleFor(GetMainPlayer()->GetBattlePower()));
        showSide(CampDefender, text(m_enemy.name), titleFor(m_enemy.power));
    }
}

// `title`: the player's title, whose badge is shown; null: none.
void ArenaFrame::showSide(E_Game_Camp_State camp, const std::string& name, const T_NobilityInfo* title) {
    const std::string panel = panelOf(camp);
    setText(panel + "LabelName", name);
    show(panel + "ImgNobility", title);
    show(panel + "ImgNobilityNum", title);
    if (!title) return;
    setPicture(panel + "ImgNobility", title->Icon);
    setPicture(panel + "ImgNobilityNum", title->Icon1);
}

void ArenaFrame::Close(bool animated) {
    const bool wasShown = IsShow();
    BaseFrame::Close(animated);
    if (!wasShown) return;
    StopFestivalRewardEffect();
    m_shine.stop();
    m_course.reset();
    m_placed.clear();
    if (SceneArenaInterface::Instance()->screen == this) SceneArenaInterface::Instance()->screen = nullptr;
}

// --- The race

void ArenaFrame::StartFight() {
    if (m_course.phase() != AttackIsPlaced || !m_begins.take()) return;
    savePlaces();
    // Practice and races against friends begin without a request.
    if (m_practice || isFriend()) return m_course.enter(Fights);
    RequestRacingStart();
}

void ArenaFrame::RespRacingBegin() {
    if (IsShow() && m_course.phase() == AttackIsPlaced) m_course.enter(Fights);
}

void ArenaFrame::savePlaces() {
    LocalData_Racing& saved = UserLocalData::Instance()->GetRacingHeroInfo();
    LocalData_Racing latest = saved;
    latest.battleCells.clear(), latest.battleHeroes.clear();
    for (const auto& [id, placed] : m_placed) {
        latest.battleCells.push_back(placed.cell);
        latest.battleHeroes.push_back(uint8_t(id));
    }
    if (latest == saved) return;
    saved = std::move(latest);
    UserLocalData::Instance()->SetChanged(LocalRacing);
    UserLocalData::Instance()->FlushData(LocalRacing);
}

void ArenaFrame::fight() {
    if (ExitFrame::Instance()->IsShow()) ExitFrame::Instance()->Close();
    choose(Nobody);
    for (const char* gone : {"CanvasRest", "CanvasTop.CanvasStart"}) show(gone, false);
    constexpr float slideSeconds = 0.3f;
    D_Control* bar = get("CanvasHero");
    const float wayOut = -m_barY - float(bar->Height());
    bar->run(MoveBy::create(slideSeconds, {0, wayOut}));
    m_placedGuardian.setVisible(false);
    show("CanvasExit");
    auto* arena = SceneArenaInterface::Instance();
    std::vector<const Hero*> heroes;
    for (const auto& [id, placed] : m_placed) {
        Hero* figure = placed.figure;
        arena->AddAttackerHero(figure->GetNode(), figure, uint8_t(placed.cell));
        heroes.push_back(figure);
        m_own[figure->GetBaseID()] = int(figure->GetLvl());
    }
    m_guardian.setVisible(true);
    m_guardian.show(heroes, StateArena);
    placeEnemies();
    arena->StartBattle();
    if (ArenaScene* map = green()) {
        map->SetHeroBaseVisible(mapSideOf(CampAttacker), false);
        map->PlayMapNode();
    }
    constexpr float untilNextLook = 1;  // as if a second had passed, so that the camera looks at once
    m_camera.follow(*SceneArenaProcessor::Instance(), untilNextLook);
}

void ArenaFrame::placeEnemies() {
    const auto* extras =
        isFriend() ? &playerRacing->friendInfo.extras : playerRacing->GetRacingEnemyPetInfo(m_enemy.userId);
    int id = 0;
    for (const RacingHero& slot : Message::entries(m_enemy.heroes, m_enemy.count)) {
        Hero* hero = racerOf(slot, id++, extras).makeForBattle();
        const CellTypeInfo* square = squareOf(CampDefender, slot.cell);
        if (!hero || !square) continue;
        m_theirs[slot.hero] = slot.level;
        const Point spot = freeSpot(*square);
        INode* node = BattleNodes::add(*hero, {spot.x, spot.y}, Facing::Left);
        SceneArenaInterface::Instance()->AddDefenderHero(node, hero, slot.cell);
    }
}

void ArenaFrame::Update(float seconds) {
    if (!IsShow()) return;
    m_course.update(seconds);
    if (m_course.phase() == Fights) m_camera.follow(*SceneArenaProcessor::Instance(), seconds);
    if (m_course.phase() == Replays) m_camera.follow(*GameBattlePlayer::Instance(), seconds);
}

int32_t ArenaFrame::opponentPower() const { return isFriend() || m_practice ? 0 : m_enemy.power; }

void ArenaFrame::InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) {
    auto* bar = get<D_ProgressEx>(panelOf(camp) + "Progress");
    bar->SetMaximum(hp);
    bar->SetContentValue(hp);
}

void ArenaFrame::SetArenaProgress(E_Game_Camp_State camp, int32_t hp) {
    get<D_ProgressEx>(panelOf(camp) + "Progress")->SetContentValue(hp);
}

void ArenaFrame::SetSendHeroInfo(E_Game_Camp_State camp, uint16_t kind, int level) {
    (camp == RacingFrame::Instance()->ownCampInReport() ? m_own : m_theirs)[kind] = level;
}
