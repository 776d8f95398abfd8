#include "Classes/UI/Battle/WatchFrame.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

namespace {

// Seconds of the phases. `Patience`: how long the player has to wait for the server before he may leave.
constexpr float Look = 1.5f, Pause = 1.5f, Patience = 5;
constexpr float BattleSeconds = 180.5f;  // the clock leaves out the half second, and begins with 3 minutes

int stateNow() { return GameLogic::Instance()->GetState(); }

// Whether the result hasn't been requested yet.
bool canRequestResult(E_DefensiveBattleStatus status) {
    return status == WatchPrepare || status == WatchBattle;
}

}  // namespace

WatchFrame::WatchFrame(std::string layout, E_Game_State state)
    : PlayerInfoFrame(std::move(layout)),
      m_course(
          {{.id = WatchPrepare, .seconds = Look, .showsClock = false, .then = [this] { requestAttackers(); }},
           {.id = WatchBattle,
            .seconds = BattleSeconds,
            .tip = Texts::FightEndsIn,
            .showsSpeedButton = true,
            .then = [this] { RequestFinishBattle(); }},
           {.id = WatchWaitingStatus, .seconds = Patience, .showsClock = false},
           {.id = WatchWaitReward, .seconds = Patience, .showsClock = false},
           {.id = WatchBattleDelay,
            .seconds = Pause,
            .showsClock = false,
            .then = [this] { BattleDelayEnd(); }},
           {.id = WatchReward, .seconds = Pause, .showsClock = false, .then = [this] { ShowRewardDone(); }}},
          WholeSeconds),
      m_state(state) {
    m_course.fast = true;
    BattleHub::get().screens.push_back(this);
}

void WatchFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasCenter.BtnEndBattle", [this] {
        if (!mayEnd()) return;
        const bool getsResult = canRequestResult(status());
        SceneBattleProcessor::Instance()->EndBattle();
        EndBattle(getsResult);
    });
}

void WatchFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText("CanvasCenter.BtnEndBattle.Label", Texts::EndFight);
}

void WatchFrame::_initData() {
    PlayerInfoFrame::_initData();
    for (int type : {MoneyChanged, MaxMoneyChanged, CrystalChanged, MaxCrystalChanged})
        UpdatePlayerInfoData(type, false);
    m_finishPending = false;
    m_attackersLeft = 0;
    m_course.reset();
    show("LabelBattleBegin", false);
}

bool WatchFrame::isPlaying() const { return IsShow() && stateNow() == m_state; }

void WatchFrame::prepare() {
    m_finishPending = false;
    setText("LabelBattleId", battleName());
    SetStatus(WatchPrepare);
}

bool WatchFrame::mayEnd() const {
    // The player can also leave if the attackers or the server's answer haven't arrived in time, since they
    // may never come.
    const bool waits =
        status() == WatchPrepare || status() == WatchWaitingStatus || status() == WatchWaitReward;
    return status() == WatchBattle || (waits && m_course.secondsLeft() <= 0);
}

void WatchFrame::SetStatus(E_DefensiveBattleStatus next) {
    if (next == status()) return;
    m_course.enter(next);
    m_guardian.setVisible(next == WatchBattle);
    show("CanvasCenter.BtnEndBattle", mayEnd());
    if (next != WatchBattle) return;
    std::vector<const Hero*> defenders;
    for (const auto& [id, hero] : GameLogic::Instance()->GetBattlePlayer()->GetHeroList())
        if (hero->site) defenders.push_back(hero);
    m_guardian.show(defenders, m_state);
}

E_BattleStatus WatchFrame::GetStatus() const {
    if (!isPlaying()) return BattleClosed;
    switch (status()) {
        case WatchPrepare: return BattlePrepares;
        case WatchBattle: return BattleRuns;
        case WatchBattleReport: return BattleEnded;
        case WatchWaitingStatus:
        case WatchWaitReward:
        case WatchBattleDelay:
        case WatchReward: break;
    }
    return BattleFinishes;
}

void WatchFrame::Update(float seconds) {
    if (!isPlaying()) return;
    if (status() == WatchBattle && m_finishPending) RequestFinishBattle();
    m_course.update(seconds);
    show("CanvasCenter.BtnEndBattle", mayEnd());
}

// --- The battle

void WatchFrame::BattleBegin(int attackers) {
    if (!isPlaying()) return;
    m_attackersLeft = attackers;
    auto* name = get<D_Label>("LabelBattleBegin");
    // The battle's name stays fully visible long enough to be read, and then fades quickly.
    constexpr float readSeconds = 1.7f, fadeSeconds = 0.3f;
    name->stopActions();
    name->StopFadeOut();
    name->SetText(battleName());
    name->setOpacity(255);
    name->setVisible(true);
    name->run(engine::Sequence::create(
        {engine::Delay::create(readSeconds),
         engine::Call::create(engine::bind(name, [name] { name->FadeOut(fadeSeconds); }))}));
}

void WatchFrame::attackerDied(E_BattleLoss kind, uint16_t id) {
    constexpr int32_t noBuilding = -1;
    constexpr int8_t notCounted = -1;  // the damage to the town isn't reported here
    if (!reportsDeaths(stateNow())) return;
    RequesDefenderBattleLosing(kind, id, noBuilding, notCounted);
    --m_attackersLeft;
    CheckFinishAttack();
}

void WatchFrame::CheckFinishAttack() {
    if (isPlaying() && m_attackersLeft <= 0 &&
        !SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker))
        RequestFinishBattle();
}

void WatchFrame::RequestFinishBattle() {
    if (!isPlaying() || !canRequestResult(status())) return;
    m_finishPending = !GetMainPlayer()->FinishAttack();
    if (!m_finishPending) SetStatus(WatchWaitingStatus);
}

void WatchFrame::finish() {
    SetStatus(WatchBattleReport);
    SceneBattleProcessor::Instance()->EndBattle();
}

void WatchFrame::EndBattle(bool now) {
    if (now)
        RequestFinishBattle();
    else
        ReturnHome();
}

void WatchFrame::ReturnHome() {
    if (stateNow() != m_state) return;
    Battles::home();
    GetMainPlayer()->ReflashHeroTower();
}
