// Installs the screens of the world boss, and handles their messages.
#include <array>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityDonateFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityLeaderFrame.h"
#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossFrame.h"
#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"
#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRankFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRewardAlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossTrickFrame.h"

namespace {

// Ties each name to the function that fetches its screen. Two of the names appear again in
// `installTricks`, so a changed name must be changed there too.
void addScreens() {
    Screens::add("WorldBossFrame", [] { return WorldBossFrame::Instance(); });
    Screens::add("WorldBossActivityOneFrame", [] { return WorldBossActivityOneFrame::Instance(); });
    Screens::add("WorldBossActivityTrickFrame", [] { return WorldBossActivityTrickFrame::Instance(); });
    Screens::add("WorldBossActivityDonateFrame", [] { return WorldBossActivityDonateFrame::Instance(); });
    Screens::add("WorldBossTrickFrame", [] { return WorldBossTrickFrame::Instance(); });
    Screens::add("WorldBossActivityLeaderFrame", [] { return WorldBossActivityLeaderFrame::Instance(); });
    Screens::add("WorldBossOneBattleFrame", [] { return WorldBossOneBattleFrame::Instance(); });
    Screens::add("WorldBossBattleReportFrame", [] { return WorldBossBattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("WorldBossBattleReportFrame");
    Screens::add("WorldBossRankFrame", [] { return WorldBossRankFrame::Instance(); });
    Screens::add("WorldBossRewardAlertFrame", [] { return WorldBossRewardAlertFrame::Instance(); });
    Screens::add("WorldBossHelpFrame", [] { return WorldBossHelpFrame::Instance(); });
}

// Installs the series of small games.
void installTricks() {
    Messages::on<MSG_RESP_WORLDBOSS_CHALLENGETRICK>([](auto& m) {
        // Read before the manager and the activity screen handle the reply, so that the test sees
        // the state in which the reply arrived.
        const bool isAwaited =
            WorldBossMgr::Instance()->isTrickRequested() || WorldBossActivityTrickFrame::Instance()->IsShow();
        // Both get every reply, also a refusal or one that is no longer awaited. Only the opening
        // of the games depends on the test below.
        WorldBossMgr::Instance()->Server_RespChallengeTrick(m);
        WorldBossActivityTrickFrame::Instance()->RespMsgChallengeTrick(m);
        // If the player is in a battle by now, the games wait until he is in his town, since they have cost
        // him a try.
        if (isAwaited && m.result == WB_Challenge::Granted)
            playerNotices->tell([=] { WorldBossTrickFrame::Instance()->RespMsgChallengeTrick(m); },
                                {"WorldBossFrame", "WorldBossActivityTrickFrame"});
    });
    Messages::on<MSG_RESP_WORLDBOSS_GETTRICKEVENT>([](auto& m) {
        // The manager comes first, as in the other handlers that tell both, so that the screen
        // works with the manager's new state.
        WorldBossMgr::Instance()->Server_RespGetTrickEvent(m);
        WorldBossTrickFrame::Instance()->RespMsgGetTrickEvent(m);
    });
    Messages::on<MSG_RESP_WORLDBOSS_DEALTRICKEVENT>([](auto& m) {
        WorldBossMgr::Instance()->Server_RespDealTrickEvent(m);
        WorldBossTrickFrame::Instance()->RespMsgDealTrickEvent(m);
    });
    Alerts::ok(AlertLeaveTricks, [](const AlertArgs&) { WorldBossTrickFrame::Instance()->ExitTrick(); });
    // The games are shown over the boss's screen. Without this, the back key would close the boss's screen.
    StageHub::get().backKeys.push_back([] {
        // Read before `leave`, so that the result tells what was open when the key was pressed,
        // even if `leave` closes the window. True means that the key has been used up here.
        const bool plays = WorldBossTrickFrame::Instance()->IsShow();
        if (plays) WorldBossTrickFrame::Instance()->leave();
        return plays;
    });
}

// Whether the player is still in the battle against the leader, and its end was requested.
bool awaitsLeaderResult() {
    // Both tests are needed: the state tells which kind of battle is running, the status how far
    // it has come. Any status from `BattleFinishes` on counts.
    return GameLogic::Instance()->GetState() == StateWorldBossLegion &&
           BattleFrame::Instance()->GetStatus() >= BattleFinishes;
}

void installFights() {
    Messages::on<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT>([](auto& m) {
        // Stored even if the player no longer waits for it; the early return below skips only the
        // steps on the screen.
        WorldBossMgr::Instance()->Server_RespWorldBossLegionAttackResult(m);
        // Any kind other than `LegionLeader` is taken for the fight shown in
        // `WorldBossOneBattleFrame`.
        const bool isLeader = m.kind == LegionLeader;
        // If the player has left the battle before its result, he may already be in the next one.
        const bool isAwaited =
            isLeader ? awaitsLeaderResult() : WorldBossOneBattleFrame::Instance()->awaitsResult();
        if (!isAwaited) return;
        // The battle is ended before the report is shown, so that it doesn't go on behind the
        // report.
        GameAIManager::Instance()->endBattle();
        SceneBattleProcessor::Instance()->EndBattle();
        WorldBossBattleReportFrame::Instance()->ShowWorldBossBattleResult(m);
        WorldBossOneBattleFrame::Instance()->Close();
        // Only the fight against the leader is followed through `BattleFrame`'s status; the other
        // one has its own `awaitsResult`.
        if (isLeader) BattleFrame::Instance()->SetStatus(BattleEnded);
    });
    BattleHub::get().screens.push_back(WorldBossOneBattleFrame::Instance());
    // The alerts below keep this pointer, so the object must exist for as long as they can be
    // answered.
    WorldBossOnePlayer* town = GetWorldBossOnePlayer();
    town->changed = [] { WorldBossOneBattleFrame::Instance()->Refresh(); };
    // OK attacks although the town is incomplete. The close button attacks nothing and just
    // refreshes the fight's screen through `changed`, which therefore has to be set.
    Alerts::ok(AlertBossTownIncomplete, [=](const AlertArgs&) { town->AttackWorldBossMonster(); });
    Alerts::closeButton(AlertBossTownIncomplete, [=](const AlertArgs&) { town->changed(); });
    Alerts::ok(AlertClearBossTown, [=](const AlertArgs&) { town->RemoveAllBuilding(); });
}

void showInTown() {
    City::setIconState(City::WorldBossEntry, [] {
        const WorldBossMgr& boss = *WorldBossMgr::Instance();
        const bool open = Player_Power::Instance()->IsFeatureOpen(FeatureWorldBoss);
        const auto& challenges = boss.self().challenges;
        // Donations aren't counted, so the chance to give something doesn't mark the icon by
        // itself.
        const bool hasChallenges = challenges[WBLegion] || challenges[WBTrick] || challenges[WBLeader];
        // With the feature open, there is news if the boss's state is `AsksAgain`, if the player's
        // own data isn't there yet, or if the boss is open and a challenge is left. With the data
        // there, an open boss and no challenges left, the icon shows none. The time stays empty
        // once the cool time has reached 0.
        return CityIcon{.shown = true,
                        .time = boss.GetCoolTime() > 0 ? remainingTime(int64_t(boss.GetCoolTime())) : "",
                        .news = open && (boss.state() == WorldBossMgr::AsksAgain || !boss.IsSelfInit() ||
                                         (boss.isOpen() && hasChallenges)),
                        .grey = !open || boss.state() == WorldBossMgr::Waits};
    });
}

// Needs one entry for each of the `WBActivities`. A shorter list would still compile and leave
// null pointers at the end, on which the loops below would call methods.
std::array<WorldBossActivityFrame*, WBActivities> activityFrames() {
    return {WorldBossActivityOneFrame::Instance(), WorldBossActivityTrickFrame::Instance(),
            WorldBossActivityDonateFrame::Instance(), WorldBossActivityLeaderFrame::Instance()};
}

}  // namespace

// Must run once only: a second call would add the report's name, the handler for the back key and
// the battle screen to their lists again.
void InstallWorldBossScreens() {
    addScreens();
    installTricks();
    installFights();
    showInTown();
    // For the ticket that gives one more fight against the leader.
    Shortcuts::on("WorldBossFrame::EnterLeader", [](const ScreenTarget&) {
        // `enter` may not lead to the activity, so the result is taken from whether its window is
        // really shown.
        WorldBossFrame::enter(WBLeader);
        return WorldBossActivityLeaderFrame::Instance()->IsShow();
    });
    // Refreshes the screens that show the manager's data. The small games and the single fight
    // aren't among them: they are updated by their messages and by `town->changed`.
    WorldBossMgr::changed.listen([] {
        WorldBossFrame::Instance()->Refresh();
        for (WorldBossActivityFrame* screen : activityFrames()) screen->Refresh();
        WorldBossRewardAlertFrame::Instance()->Refresh();
    });
    // Only the fight needs the time that has passed; the activities' `Update` works without it.
    PlayerHub::onRefreshUI([](float seconds) {
        WorldBossOneBattleFrame::Instance()->Update(seconds);
        for (WorldBossActivityFrame* screen : activityFrames()) screen->Update();
    });
    // The kind of message follows from the method's parameter. This reply goes straight to the
    // ranking's screen and not through `WorldBossMgr`.
    Messages::on(*WorldBossRankFrame::Instance(), &WorldBossRankFrame::AppendItem);
}
