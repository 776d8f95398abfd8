// Installs the screens of the uncharted lands.
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedBattles.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleFrame.h"
#include "Classes/UI/Uncharted/UNC_AlertFrame.h"
#include "Classes/UI/Uncharted/UNC_BattleReportFrame.h"
#include "Classes/UI/Uncharted/UNC_BossFrame.h"
#include "Classes/UI/Uncharted/UNC_MainFrame.h"
#include "Classes/UI/Uncharted/UNC_MonsterFrame.h"
#include "Classes/UI/Uncharted/UNC_RankFrame.h"

namespace {

// Shows the report of a battle. Battles against monsters are shown on the screen of the Sand Table, those
// against the boss on `BattleFrame`. If a battle against the boss hadn't begun, it has no report.
void showReport(const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
    const auto report = [result] { UNC_BattleReportFrame::Instance()->Show(result); };
    if (result.kind != result.Boss) return SandTableMonsterBattleFrame::Instance()->endWith(report);
    BattleFrame* battle = BattleFrame::Instance();
    if (!battle->IsShow()) return;
    const bool begun = battle->GetStatus() > BattlePrepares;
    battle->SetStatus(BattleEnded);
    if (begun) report();
}

void listen() {
    UnchartedBattles::ended.listen(showReport);
    UnchartedBattles::bought.listen([](const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
        SandTableMonsterBattleFrame::Instance()->strikeThenEndWith(
            [result] { UNC_BattleReportFrame::Instance()->Show(result); });
    });
    PaidActions::on(PayUnchartedForce, [](const PaidArgs&) {
        SandTableMonsterBattleFrame::Instance()->waitAgain();
        RequestUnchartedBattleForce();
    });
    Player_Uncharted::monstersKnown.listen([] { UNC_MonsterFrame::Instance()->Refresh(); });
    UnchartedPlayer::infoChanged.listen([] { UNC_MainFrame::Instance()->UpdateInfo(); });
    UnchartedPlayer::offersChanged.listen([] { UNC_MainFrame::Instance()->RefreshTipBtn(true); });
    UnchartedPlayer::foesGone.listen([] { UNC_MainFrame::Instance()->ResetControl(); });
    UnchartedPlayer::exitReached.listen([] { UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::NextFloor); });
    UnchartedPlayer::seasonRewarded.listen(
        [] { UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::SeasonReward); });
}

}  // namespace

void InstallUnchartedScreens() {
    listen();
    Screens::add("UNC_MainFrame", [] { return UNC_MainFrame::Instance(); });
    Screens::add("UNC_AlertFrame", [] { return UNC_AlertFrame::Instance(); });
    Screens::add("UNC_MonsterFrame", [] { return UNC_MonsterFrame::Instance(); });
    Screens::add("UNC_BossFrame", [] { return UNC_BossFrame::Instance(); });
    Screens::add("UNC_BattleReportFrame", [] { return UNC_BattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("UNC_BattleReportFrame");
    Screens::add("UNC_RankFrame", [] { return UNC_RankFrame::Instance(); });
    Rankings::on(RankUncharted, [](const MSG_RESP_RANKINFO& m) { UNC_RankFrame::Instance()->AppendItem(m); });
    StageHub::get().backKeyBlocks.push_back([] { return UNC_AlertFrame::Instance()->holdsBackKey(); });
    PlayerHub::onRefreshUI([](float) {
        UNC_MainFrame::Instance()->Update();
        UNC_AlertFrame::Instance()->Update();
    });
    CHeroTeamMgr::changed.listen([](EType_Team kind) {
        if (kind == TeamUncharted) UNC_MainFrame::Instance()->RefreshHeroTeamNum();
    });
}
