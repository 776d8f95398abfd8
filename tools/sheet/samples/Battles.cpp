// Reports of battles, and the world boss.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Camp/CampBattleReportFrame.h"
#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRankFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRewardAlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossTrickFrame.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/samples/All.h"

namespace {

// Sets the world boss as beaten, with a share of the player.
void beatWorldBoss() {
    MSG_RESP_WORLDBOSS_INFO info{};
    info.isOpen = info.leaderIsOpen = info.leader = 1;
    for (int activity = 0; activity < WBLeader; ++activity) {
        info.completed[activity] = 1;
        info.rate[activity] = 100;
    }
    MSG_RESP_WORLDBOSS_SELF self{};
    self.rank[WBTrick] = 2;
    Messages::dispatch(Message(info));
    Messages::dispatch(Message(self));
}

MSG_RESP_FINISHBATTLE fought(uint8_t result, int32_t money, int32_t honor) {
    MSG_RESP_FINISHBATTLE battle{};
    battle.result = result;
    battle.experience = 120, battle.money = money, battle.honor = honor;
    std::strcpy(battle.units, "211,20#2,6;1,36#2,36#3,6#201,20#211,20#241,20#311,20#441,20;;");
    battle.campRewardCount = 2;
    battle.campRewards[0] = {3, 0, 20}, battle.campRewards[1] = {1, 0, 4'000};
    return battle;
}

// Starts a raid on the first town that the search finds.
void raid() {
    if (GameLogic::Instance()->GetState() == StateRaid) return;
    Screens::show("GameFrame");
    guide::press("GameFrame", "AttackCanvas.AttackImg")();
    guide::press("GameFrame", "ShowAttackMoreBtnCanvas.AttackCanvas")();
    until([] { return GameLogic::Instance()->GetState() == StateRaid; }, 300);
    frames(30);
}

void showBattle(uint8_t result, int32_t money, int32_t honor) {
    raid();
    BattleReportFrame::Instance()->Show(fought(result, money, honor));
    constexpr int joy = 60;  // the report opens after the winners have cheered
    frames(joy);
}

}  // namespace

Samples battlesSamples() {
    return {
        {"LeagueFrame",
         [] {
             // So that towns which are won, open and still closed are visible.
             GetMainPlayer()->leagueWins = 4;
             Screens::show("LeagueFrame");
         }},
        {"BattleReportFrame", [] { showBattle(100, 19'450, 50); }},
        {"CampBattleReportFrame", [] { CampBattleReportFrame::Instance()->Show(fought(100, 0, 0)); }},
        {"DefensiveBattleReportFrame",
         [] {
             DefensiveBattleReportFrame::Instance()->Show(
                 DefensiveBattleReportFrame::Won,
                 {{NightExperience, 300}, {NightCoins, 16'000}, {NightDew, 600}, {NightKeepsakes, 4}});
         }},
        {"ConsortiaBattleReportFrame",
         [] {
             constexpr uint32_t neighbour = 995095;
             ChoosePlayer::Instance()->SetName(GetTextInfo(neighbour));
             ConsortiaBattleReportFrame::Instance()->ShowConsortiaBattleResult(
                 {.stars = 2, .counted = 1, .points = 40});
         }},
        {"CampDungeonRewardPopFrame", [] { CampDungeonRewardPopFrame::Instance()->Show(4); }},
        {"WorldBossActivityLeaderFrame",
         [] { beatWorldBoss(), Screens::show("WorldBossActivityLeaderFrame"); }},
        {"WorldBossBattleReportFrame",
         [] {
             WorldBossBattleReportFrame::Instance()->ShowWorldBossBattleResult(
                 {.kills = 2, .damage = 1'234'567, .kind = LegionLeader});
         }},
        {"WorldBossTrickFrame", [] { WorldBossTrickFrame::Instance()->RespMsgChallengeTrick({.games = 3}); }},
        {"WorldBossHelpFrame", [] { WorldBossHelpFrame::Instance()->Show(nullptr, WBTrick); }},
        {"WorldBossRankFrame", [] { WorldBossRankFrame::Instance()->Show(nullptr, WBTrick); }},
        {"WorldBossRewardAlertFrame",
         [] { beatWorldBoss(), WorldBossRewardAlertFrame::Instance()->Show(nullptr, WBTrick); }},
    };
}

Pages battlesPages() {
    return {
        {"BattleReportFrame", {"lost", [] { showBattle(12, 340, -15); }}},
        {"DefensiveBattleReportFrame",
         {"lost",
          [] { DefensiveBattleReportFrame::Instance()->Show(DefensiveBattleReportFrame::Lost, {}); }}},
    };
}
