// Installs the screens of the Folk paths (camp dungeon) and their boss.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/UI/Camp/CampBattleReportFrame.h"
#include "Classes/UI/Camp/CampBossFrame.h"
#include "Classes/UI/Camp/CampBossTeamFrame.h"
#include "Classes/UI/Camp/CampDungeonDailyFrame.h"
#include "Classes/UI/Camp/CampDungeonFrame.h"
#include "Classes/UI/Camp/CampDungeonHelpFrame.h"
#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"
#include "Classes/UI/Camp/CampDungeonTeamFrame.h"
#include "Classes/UI/Camp/CampGuide.h"
#include "Classes/UI/Camp/CampPopFrame.h"
#include "Classes/UI/Camp/CampRankFrame.h"

static void listen() {
    PlayerHub::on(PlayerHub::Tick::CampDungeon, [](float seconds) {
        CampDungeonFrame::Instance()->Update(seconds);
        CampBossFrame::Instance()->Update(seconds);
    });
    PlayerHub::onRefreshUI([](float seconds) { CampBattleFrame::Instance()->Update(seconds); });
    // The result may arrive when the player has already left the battle: then no report is shown.
    Messages::on<MSG_RESP_CAMP_BOSS_BATTLE_RESULT>([](auto& message) {
        Battles::matchResult(BattleCampBoss, [=](const Battles::Fought& battle) {
            if (!battle.isLeft) CampBattleFrame::Instance()->ShowBossBattleResult(message);
        });
    });
    Rankings::on(RankCampDungeon,
                 [](const MSG_RESP_RANKINFO& page) { CampRankFrame::Instance()->AppendItem(page); });
    Rankings::on(RankCampBoss, [](const MSG_RESP_RANKINFO& page) {
        playerCamp->setRank(uint32_t(page.ownRank));
        CampRankFrame::Instance()->AppendItem(page);
    });
    PaidActions::on(PayCampBossInfo, [](uint32_t buff) { RequestCampBossBuyInfo(buff, BuyCampBuff); });
    PaidActions::on(PayCampBossAttempts, [](const PaidArgs&) {
        constexpr uint32_t noBuff = 0;
        RequestCampBossBuyInfo(noBuff, BuyCampAttempt);
    });
}

// --- The boss's icon in the town. While a reward waits, the icon leads to the reward, not to the boss.

static void openRewardOrBoss() {
    if (playerCamp->hasRankReward()) return Screens::show("CampPopFrame", {.tab = CampPopFrame::RankReward});
    if (playerCamp->season() == Player_Camp::Open) playerCamp->ShowCampBoss();
}

static CityIcon bossIconState() {
    const bool reward = playerCamp->hasRankReward();
    return {.shown = reward || playerCamp->season() == Player_Camp::Open,
            .picture = playerCamp->GetStatusIcon(),
            .time = reward ? GetTextInfo(Texts::RewardReady)
                           : FormateTimeTrim(int64_t(playerCamp->secondsLeft()), 2)};
}

void InstallCampScreens() {
    Screens::add("CampDungeonFrame", [] { return CampDungeonFrame::Instance(); });
    Screens::add("CampDungeonTeamFrame", [] { return CampDungeonTeamFrame::Instance(); });
    Screens::add("CampDungeonDailyFrame", [] { return CampDungeonDailyFrame::Instance(); });
    Screens::add("CampDungeonHelpFrame", [] { return CampDungeonHelpFrame::Instance(); });
    Screens::add("CampDungeonRewardPopFrame", [] { return CampDungeonRewardPopFrame::Instance(); });
    Screens::add("CampBattleFrame", [] { return CampBattleFrame::Instance(); });
    Screens::add("CampBattleReportFrame", [] { return CampBattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("CampBattleReportFrame");
    Screens::add("CampBossFrame", [] { return CampBossFrame::Instance(); });
    Screens::add("CampBossTeamFrame", [] { return CampBossTeamFrame::Instance(); });
    Screens::add("CampPopFrame", [] { return CampPopFrame::Instance(); });
    Screens::add("CampRankFrame", [] { return CampRankFrame::Instance(); });
    listen();
    City::addIcon({.name = "CampBossBtn",
                   .picture = "ui/res/main/grumble.png",
                   .open = openRewardOrBoss,
                   .state = bossIconState});
    addCampGuide();
    // Collects the daily rewards, which a stamp doubles.
    Alerts::ok(AlertUseDoubleStamp, [](int stamp) {
        if (playerCamp->CheckGainDailyRewardValid(stamp)) playerCamp->GainDailyReward(stamp);
    });
}
