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
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/Partner/ShareExit.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextRank = 31227, TextOwnSide = 31498, TextTheirSide = 31499, TextPlaceThem = 34550 };
constexpr float PlacingTime = 30, RaceTime = 180;

const T_NobilityInfo* rankOf(int64_t power) {
    return itemTables().GetNobilityInfoByBattlePower(int32_t(power));
}

}  // namespace

ArenaFrame::ArenaFrame()
    : BaseFrame("arena.xml"),
      m_course({{.id = DefenceIsPlaced, .timed = false},
                {.id = AttackIsPlaced, .seconds = PlacingTime, .then = [this] { begin(); }},
                {.id = Fights,
                 .seconds = RaceTime,
                 .begins = [this] { fight(); },
                 // When the time is over, the attacker has won only if the defender has no building left.
                 .then = [] { SceneArenaInterface::Instance()->EndBattle(true); }},
                {.id = Over, .timed = false},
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
    m_restAt = get("CanvasRest");
    onClick("CanvasRest", [this] { takeAllBack(); });
    onClick("CanvasCheck", [this] { CheckFormation(); });
    onClick("CanvasTop.CanvasStart", [this] { m_placed.empty() ? say(TextPlaceThem) : begin(); });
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

ArenaScene* ArenaFrame::ground() {
    return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
}
bool ArenaFrame::isFriend() const { return GameLogic::Instance()->GetState() == StateFriendRacing; }
E_Game_Camp_State ArenaFrame::camp() const {
    return m_course.phase() == DefenceIsPlaced ? CampDefender : CampAttacker;
}

// --- Opening the screen

void ArenaFrame::Show(E_ARANA_STATUS status) {
    m_placed.clear();
    m_camera.reset();
    m_own.clear(), m_theirs.clear();
    m_chosen = 0;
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
    if (ArenaScene* green = ground()) {
        green->SetHeroBaseVisible(mapSideOf(CampAttacker), status == AttackIsPlaced);
        green->SetHeroBaseVisible(mapSideOf(CampDefender), status == DefenceIsPlaced);
        if (status == DefenceIsPlaced) green->CameraMoveToRight(0);
        if (m_replays) green->PlayMapNode();
    }
    if (!m_replays) fillBar();
}

void ArenaFrame::showControls(E_ARANA_STATUS status) {
    for (auto camp : {CampAttacker, CampDefender}) InitArenaProgressMax(camp, 1);
    show("CanvasWinFlag", false);
    show("CanvasProtector", false);
    m_placedGuardian.setVisible(!m_replays);
    show("CloseImg", status == DefenceIsPlaced);
    show("CanvasExit", m_replays);
    show("CanvasCheck", status == DefenceIsPlaced);
    enable("CanvasCheck", false);
    show("CanvasRest", !m_replays);
    auto* bar = get("CanvasHero");
    if (m_barY < 0) m_barY = bar->getPositionY();
    bar->stopActions();
    bar->setPositionY(m_barY);
    bar->setVisible(!m_replays);
    // "Clear all" is beside "Save"; without that button it is in the middle.
    auto* rest = get("CanvasRest");
    rest->setPosition(status == DefenceIsPlaced ? m_restAt.x() : (layout()->Width() - rest->Width()) / 2.f,
                      rest->getPosition().y);
    show("CanvasTop");
    show("CanvasTop.CanvasStart", status == AttackIsPlaced);
    show("CanvasTop.LabelTip", status == DefenceIsPlaced);
    show("CanvasTop.CanvasTime", status != DefenceIsPlaced);
}

void ArenaFrame::showSides() {
    const bool defence = m_course.phase() == DefenceIsPlaced;
    const NewRacingReportInfo report = RacingFrame::Instance()->GetRacingReportInfo();
    const std::string own = GetMainPlayer()->GetName();
    const std::string other = text(m_replays ? report.name : m_enemy.name);
    // The attacker is shown at the left.
    const bool ownAttack = !defence && (!m_replays || report.attacked);
    const std::string names[] = {defence ? "" : ownAttack ? own : other, defence || !ownAttack ? own : other};
    const T_NobilityInfo* ranks[] = {rankOf(GetMainPlayer()->GetBattlePower()), rankOf(m_enemy.power)};
    show("CanvasTop.CanvasPlayer_1", !defence);  // there is no attacker yet
    for (int player : {0, 1}) {
        const std::string place = formatText("CanvasTop.CanvasPlayer_%d.", player + 1);
        setText(place + "LabelName", names[player]);
        const T_NobilityInfo* rank = defence || m_replays ? nullptr : ranks[player];
        show(place + "ImgNobility", rank);
        show(place + "ImgNobilityNum", rank);
        if (!rank) continue;
        setPicture(place + "ImgNobility", rank->Icon);
        setPicture(place + "ImgNobilityNum", rank->Icon1);
    }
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

void ArenaFrame::begin() {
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
    LocalData_Racing now = saved;
    now.battleCells.clear(), now.battleHeroes.clear();
    for (const auto& [id, one] : m_placed) {
        now.battleCells.push_back(one.cell);
        now.battleHeroes.push_back(uint8_t(id));
    }
    if (now == saved) return;
    saved = std::move(now);
    UserLocalData::Instance()->SetChanged(LocalRacing);
    UserLocalData::Instance()->FlushData(LocalRacing);
}

void ArenaFrame::fight() {
    if (ExitFrame::Instance()->IsShow()) ExitFrame::Instance()->Close();
    mark(0);
    for (const char* gone : {"CanvasRest", "CanvasTop.CanvasStart"}) show(gone, false);
    // Moves the bar out of the window.
    constexpr float slides = 0.3f;
    D_Control* bar = get("CanvasHero");
    bar->run(MoveBy::create(slides, {0, -m_barY - float(bar->Height())}));
    m_placedGuardian.setVisible(false);
    show("CanvasExit");
    auto* arena = SceneArenaInterface::Instance();
    std::vector<const Hero*> heroes;
    for (const auto& [id, one] : m_placed) {
        arena->AddAttackerHero(one.figure->GetNode(), one.figure, uint8_t(one.cell));
        heroes.push_back(one.figure);
        m_own[one.figure->GetBaseID()] = int(one.figure->GetLvl());
    }
    m_guardian.setVisible(true);
    m_guardian.show(heroes, StateArena);
    placeEnemies();
    arena->StartBattle();
    if (ArenaScene* green = ground()) {
        green->SetHeroBaseVisible(mapSideOf(CampAttacker), false);
        green->PlayMapNode();
    }
    m_camera.follow(*SceneArenaProcessor::Instance(), 1);  // one second, so that the camera moves at once
}

void ArenaFrame::placeEnemies() {
    const auto* more =
        isFriend() ? &playerRacing->friendInfo.more : playerRacing->GetRacingEnemyPetInfo(m_enemy.userId);
    int id = 0;
    for (const RacingHero& slot : Message::entries(m_enemy.heroes, m_enemy.count)) {
        Hero* hero = racerOf(slot, id++, more).makeForBattle();
        const CellTypeInfo* square =
            ground() ? ground()->GetCellTypeInfoByCamp(mapSideOf(CampDefender), slot.cell) : nullptr;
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

static const char* progressOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? "CanvasTop.CanvasPlayer_1.Progress" : "CanvasTop.CanvasPlayer_2.Progress";
}

void ArenaFrame::InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) {
    auto* bar = get<D_ProgressEx>(progressOf(camp));
    bar->SetMaximum(hp);
    bar->SetContentValue(hp);
}

void ArenaFrame::SetArenaProgress(E_Game_Camp_State camp, int32_t hp) {
    get<D_ProgressEx>(progressOf(camp))->SetContentValue(hp);
}

void ArenaFrame::SetSendHeroInfo(E_Game_Camp_State camp, uint16_t kind, int level) {
    const bool ownAttack = RacingFrame::Instance()->GetRacingReportInfo().attacked;
    ((camp == CampAttacker) == ownAttack ? m_own : m_theirs)[kind] = level;
}
