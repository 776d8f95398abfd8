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

constexpr const char *EndButton = "CanvasCenter.BtnEndBattle", *Clock = "CanvasCenter.CanvasTime";
constexpr float PrepareSeconds = 1.5f;
constexpr float FightSeconds = 180.5f;  // the clock leaves out the half second, and begins with 3 minutes
constexpr float ResultSeconds = 5;      // if no result arrives in this time, the player can leave

E_Game_State state() { return E_Game_State(GameLogic::Instance()->GetState()); }

void startFight() {
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);  // there is no town to plunder
    SceneBattleInterface::Instance()->Start(state());
}

}  // namespace

SandTableMonsterBattleFrame::SandTableMonsterBattleFrame()
    : PlayerInfoFrame("SandTableMonsterBattle.xml"),
      m_course({{.id = HeroesEnter, .showsClock = false, .begins = [this] { enterNextWave(); }},
                {.id = Prepares, .seconds = PrepareSeconds, .then = [this] { m_course.enter(Fights); }},
                {.id = Fights,
                 .seconds = FightSeconds,
                 .showsSpeedButton = true,
                 .begins = startFight,
                 .then = [this] { finish(); }},
                {.id = Ended,
                 .seconds = ResultSeconds,
                 .showsClock = false,
                 .then =
                     [this] {
                         if (!m_hasResult) enable(EndButton);
                     }}},
               WholeSeconds) {}

void SandTableMonsterBattleFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    onClick(EndButton, [this] {
        if (m_course.phase() == Ended)
            Battles::home();
        else
            finish();
    });
}

void SandTableMonsterBattleFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText(std::string(EndButton) + ".Label", Texts::EndFight);
}

void SandTableMonsterBattleFrame::_initData() {
    PlayerInfoFrame::_initData();
    m_wave = 0;
    m_hasResult = false;
    m_report = {};
    m_reportIn = 0;
    enable(EndButton);
    m_guardian.show(DungePlayer::Instance()->ownFighters(), state());
    m_course.fast = battleLook(state()).fast;
    m_course.reset();
    m_course.enter(HeroesEnter);
}

void SandTableMonsterBattleFrame::Close(bool animated) {
    // If this screen isn't open, another screen's battle may be running, and `reset` would change its speed.
    if (IsShow()) m_course.reset();
    PlayerInfoFrame::Close(animated);
}

// --- The battle

void SandTableMonsterBattleFrame::enterNextWave() {
    if (m_course.phase() != HeroesEnter) return;  // the battle has ended meanwhile
    DungePlayer* fighters = DungePlayer::Instance();
    const bool hasWave = fighters->GetWaitingEnterHeroCount(m_wave);
    if (!hasWave) return m_course.enter(Prepares);
    const int wave = m_wave++;
    switch (state()) {
        case StateSandTableBoss: fighters->DoSandTableBossEnter(wave); break;
        case StateUnchartedMonster: fighters->DoUnchartedHeroEnter(wave); break;
        default: fighters->DoSandTableHeroEnter(wave);
    }
    constexpr float pause = 0.12f;
    get(Clock)->run(Sequence::create(Delay::create(pause),
                                     Call::create(bind(this, &SandTableMonsterBattleFrame::enterNextWave))));
}

void SandTableMonsterBattleFrame::finish() {
    get(Clock)->stopActions();  // no further wave enters
    m_course.enter(Ended);
    GetMainPlayer()->FinishAttack();
    enable(EndButton, false);
    SceneBattleProcessor::Instance()->EndBattle();
}

void SandTableMonsterBattleFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_reportIn > 0) {
        m_reportIn -= seconds;
        if (m_reportIn <= 0) m_report();
    }
    m_course.update(seconds);
}

// --- The result

// Returns false if the player has left the battle.
bool SandTableMonsterBattleFrame::takeResult() {
    if (!IsShow()) return false;
    m_hasResult = true;
    m_course.enter(Ended);
    return true;
}

void SandTableMonsterBattleFrame::endWith(std::function<void()> report) {
    if (takeResult()) report();
}

void SandTableMonsterBattleFrame::strikeThenEndWith(std::function<void()> report) {
    if (!takeResult()) return;
    constexpr float thunderSeconds = 2;
    const int struck = BattleNodes::strikeByLightning(DungePlayer::Instance()->otherFighters());
    m_report = std::move(report);
    m_reportIn = struck ? thunderSeconds : 0;
    if (!struck) m_report();
}

void SandTableMonsterBattleFrame::waitAgain() {
    if (!IsShow()) return;
    m_hasResult = false;
    m_course.reset();  // shows the controls that the report has hidden
    m_course.enter(Ended);
    enable(EndButton, false);
}

void SandTableMonsterBattleFrame::ShowBattleReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    endWith([result] { SandTableMonsterBattleReportFrame::Instance()->Show(result); });
}

void SandTableMonsterBattleFrame::ShowBattleSnatchReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    strikeThenEndWith([result] { SandTableMonsterBattleReportFrame::Instance()->Show(result); });
}
