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

template <class Frame>
void add(const char* name) {
    Screens::add(name, [] { return Frame::Instance(); });
}

// Returns a function that opens the report.
std::function<void()> reportOf(const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
    return [result] { UNC_BattleReportFrame::Instance()->Show(result); };
}

// Battles against monsters are shown on the screen of the Sand Table, those against the boss on `BattleFrame`.
void showReport(const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
    if (result.kind != result.Boss) return SandTableMonsterBattleFrame::Instance()->endWith(reportOf(result));
    BattleFrame* battle = BattleFrame::Instance();
    if (!battle->IsShow()) return;
    const bool hasBegun = battle->GetStatus() > BattlePrepares;
    battle->SetStatus(BattleEnded);
    if (hasBegun) reportOf(result)();
}

void listenToBattles() {
    UnchartedBattles::ended.listen(showReport);
    UnchartedBattles::bought.listen([](const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
        SandTableMonsterBattleFrame::Instance()->strikeThenEndWith(reportOf(result));
    });
    PaidActions::on(PayUnchartedForce, [](const PaidArgs&) {
        SandTableMonsterBattleFrame::Instance()->waitAgain();
        RequestUnchartedBattleForce();
    });
}

void listenToMap() {
    Player_Uncharted::monstersKnown.listen([] { UNC_MonsterFrame::Instance()->Refresh(); });
    UnchartedPlayer::infoChanged.listen([] { UNC_MainFrame::Instance()->UpdateInfo(); });
    UnchartedPlayer::offersChanged.listen([] {
        constexpr bool animated = true;
        UNC_MainFrame::Instance()->RefreshTipBtn(animated);
    });
    UnchartedPlayer::foesGone.listen([] { UNC_MainFrame::Instance()->ResetControl(); });
    UnchartedPlayer::exitReached.listen([] { UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::NextFloor); });
    UnchartedPlayer::seasonRewarded.listen(
        [] { UNC_AlertFrame::Instance()->Show(UNC_AlertFrame::RewardOfSeason); });
}

void listenToPlayer() {
    PlayerHub::onRefreshUI([](float) {
        UNC_MainFrame::Instance()->Update();
        UNC_AlertFrame::Instance()->Update();
    });
    CHeroTeamMgr::changed.listen([](EType_Team kind) {
        if (kind == TeamUncharted) UNC_MainFrame::Instance()->RefreshHeroTeamNum();
    });
}

}  // namespace

void InstallUnchartedScreens() {
    add<UNC_MainFrame>("UNC_MainFrame");
    add<UNC_AlertFrame>("UNC_AlertFrame");
    add<UNC_MonsterFrame>("UNC_MonsterFrame");
    add<UNC_BossFrame>("UNC_BossFrame");
    add<UNC_BattleReportFrame>("UNC_BattleReportFrame");
    add<UNC_RankFrame>("UNC_RankFrame");
    StageHub::get().reports.push_back("UNC_BattleReportFrame");
    StageHub::get().backKeyBlocks.push_back([] { return UNC_AlertFrame::Instance()->holdsBackKey(); });

    Rankings::on(RankUncharted, [](const MSG_RESP_RANKINFO& m) { UNC_RankFrame::Instance()->AppendItem(m); });
    listenToBattles();
    listenToMap();
    listenToPlayer();
}
