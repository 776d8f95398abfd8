#include "Classes/UI/SandTable/SandTableMonsterBattleFrame.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleReportFrame.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

int state() { return GameLogic::Instance()->GetState(); }

}  // namespace

SandTableMonsterBattleFrame::SandTableMonsterBattleFrame()
    : PlayerInfoFrame("SandTableMonsterBattle.xml"),
      m_course({{.id = HeroesEnter, .timed = false, .begins = [this] { m_side = 0, nextSide(); }},
                {.id = Prepares, .seconds = 1.5f, .then = [this] { m_course.enter(Fights); }},
                {.id = Fights,
                 .seconds = 180.5f,
                 .fights = true,
                 .begins =
                     [] {
                         SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);
                         SceneBattleInterface::Instance()->Start(E_Game_State(state()));
                     },
                 .then = [this] { finish(); }},
                // If no result arrives, the player can leave after five seconds.
                {.id = Ended,
                 .seconds = 5,
                 .timed = false,
                 .then =
                     [this] {
                         if (!m_isTold) enable("CanvasCenter.BtnEndBattle");
                     }}},
               WholeSeconds) {}

void SandTableMonsterBattleFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasCenter.BtnEndBattle", [this] { m_course.phase() == Ended ? Battles::home() : finish(); });
}

void SandTableMonsterBattleFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText("CanvasCenter.BtnEndBattle.Label", Texts::EndFight);
}

void SandTableMonsterBattleFrame::_initData() {
    PlayerInfoFrame::_initData();
    m_report = {};
    m_reportIn = 0;
    m_isTold = false;
    enable("CanvasCenter.BtnEndBattle");
    m_guardian.show(DungePlayer::Instance()->ownFighters(), state());
    m_course.fast = battleLook(state()).fast;
    m_course.reset();
    m_course.enter(HeroesEnter);
}

void SandTableMonsterBattleFrame::Close(bool animated) {
    if (IsShow()) m_course.reset();
    PlayerInfoFrame::Close(animated);
}

// --- The battle

void SandTableMonsterBattleFrame::nextSide() {
    DungePlayer* enemy = DungePlayer::Instance();
    if (m_course.phase() != HeroesEnter) return;
    if (!enemy->GetWaitingEnterHeroCount(m_side)) return m_course.enter(Prepares);
    const int side = m_side++;
    switch (state()) {
        case StateSandTableBoss: enemy->DoSandTableBossEnter(side); break;
        case StateUnchartedMonster: enemy->DoUnchartedHeroEnter(side); break;
        default: enemy->DoSandTableHeroEnter(side);
    }
    constexpr float pause = 0.12f;
    get("CanvasCenter.CanvasTime")
        ->run(Sequence::create(Delay::create(pause),
                               Call::create(bind(this, &SandTableMonsterBattleFrame::nextSide))));
}

void SandTableMonsterBattleFrame::finish() {
    get("CanvasCenter.CanvasTime")->stopActions();
    m_course.enter(Ended);
    GetMainPlayer()->FinishAttack();
    enable("CanvasCenter.BtnEndBattle", false);
    SceneBattleProcessor::Instance()->EndBattle();
}

void SandTableMonsterBattleFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_reportIn > 0 && (m_reportIn -= seconds) <= 0 && m_report) m_report();
    m_course.update(seconds);
}

// --- The end

// If the player has left the battle, no report opens.
void SandTableMonsterBattleFrame::endWith(std::function<void()> report) {
    if (!IsShow()) return;
    m_isTold = true;
    m_course.enter(Ended);
    report();
}

void SandTableMonsterBattleFrame::strikeThenEndWith(std::function<void()> report) {
    constexpr float thunder = 2;
    if (!IsShow()) return;
    m_isTold = true;
    m_course.enter(Ended);
    m_report = std::move(report);
    m_reportIn = BattleNodes::strikeByLightning(DungePlayer::Instance()->otherFighters()) ? thunder : 0;
    if (!m_reportIn) m_report();
}

void SandTableMonsterBattleFrame::waitAgain() {
    if (!IsShow()) return;
    m_isTold = false;
    m_course.reset();  // shows the controls that the report has hidden
    m_course.enter(Ended);
    enable("CanvasCenter.BtnEndBattle", false);
}

void SandTableMonsterBattleFrame::ShowBattleReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    endWith([result] { SandTableMonsterBattleReportFrame::Instance()->Show(result); });
}

void SandTableMonsterBattleFrame::ShowBattleSnatchReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    strikeThenEndWith([result] { SandTableMonsterBattleReportFrame::Instance()->Show(result); });
}
