// Installs the guild season.
#include "Classes/Logic/GuildBattle/GuildBattle.h"

#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/LostSoldiers.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleMemberFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleWatchFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"

namespace {

// What the list of guild activities shows about the season. Before the player can enter, he has to collect
// his reward.
GuildActivity::State stateOf(GuildBattle& battle) {
    constexpr uint32_t ends = 34584, begins = 101008;  // ids of texts
    GuildActivity::State state{.isKnown = battle.IsConsortiaBattleInit() && !battle.IsCBClientCoolTime(),
                               .tip = battle.IsConsortiaBattleStart() ? ends : begins,
                               .seconds = battle.secondsLeft()};
    if (!battle.rewardHonor() && !battle.rewardScore()) return state;
    state.rewards = {{.type = RewardHonor, .amount = int32_t(battle.rewardHonor())},
                     {.type = RewardScore, .amount = int32_t(battle.rewardScore())}};
    state.buttons = {{Texts::Take, [&battle] {
                          battle.MyRequestConsortiaBattleReward();
                          ConsortiaActivityFrame::Instance()->Reflash(GuildActivityBattle);
                      }}};
    state.mayEnter = false;
    return state;
}

// Called when a season, or the pause after it, has ended. Requests the next one only if a screen shows it.
void askAgain() {
    const bool isSeasonShown = ConsortiaBattleFrame::Instance()->IsShow();
    if (isSeasonShown || ConsortiaActivityFrame::Instance()->isShowing(GuildActivityBattle))
        playerGuildBattle->MyRequestConsortiaBattleTime();
    if (isSeasonShown) playerGuildBattle->MyRequestConsortiaBattleInfo();
}

// Shows why a request was refused. `last`: the last `GuildBattleRefusal` that its answer can contain; other
// numbers are ignored.
void showRefusal(uint8_t result, GuildBattleRefusal::CB_ERROR last) {
    if (result && result <= last) playerGuildBattle->_handleCBError(result);
}

void handleAnswers(GuildBattle* battle) {
    const auto show = [] {
        ConsortiaBattleFrame::Instance()->RespInfo();
        ConsortiaActivityFrame::Instance()->Reflash(GuildActivityBattle);
    };
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_TIME>([=](auto& m) {
        battle->Server_RespConsortiaBattleTime(m);
        show();
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_INFO>([=](auto& m) {
        battle->Server_RespConsortiaBattleInfo(m);
        show();
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE>([=](auto& m) {
        battle->Server_RespConsortiaBattleInfoInactive(m);
        show();
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_RANK>(3118, [=](auto& m) {  // the last season
        battle->Server_RespConsortiaBattleRankInactive(m);
        ConsortiaBattleFrame::Instance()->RespRank(m);
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_RANK>(3105, [=](auto& m) {  // the current season
        showRefusal(m.result, GuildBattleRefusal::NoRanks);
        ConsortiaBattleFrame::Instance()->RespRank(m);
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_MEMBER>([=](auto& m) {
        showRefusal(m.result, GuildBattleRefusal::NoMembers);
        ConsortiaBattleMemberFrame::Instance()->RespMsg(m);
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_RESULT>([=](auto& m) {
        Battles::matchResult(BattleGuild, [=](const Battles::Fought& attack) {
            // The server has sent the result without a request, or again: only the season's values are
            // updated.
            if (!attack.isAsked) return battle->MyRequestConsortiaBattleInfo();
            battle->Server_RespConsortiaBattleResult(m, attack);
            if (!attack.isLeft) ConsortiaBattleWatchFrame::Instance()->RespConsortiaBattleResult(m);
        });
    });
    // If the result of an attack is lost, the soldiers who have died in it return.
    Battles::resultLost.listen(
        [](const Battles::Fought& attack) { ReviveBattleRecordLostSoldier(attack.undecided.soldiers); });
    Messages::on(*battle, &GuildBattle::Server_RespConsortiaBattle);
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_REWARD>([=](auto& m) {
        const bool isPaid = battle->Server_RespConsortiaBattleReward(m);
        ConsortiaActivityFrame::Instance()->Reflash(GuildActivityBattle);
        if (isPaid) playerNotices->tell([=] { RewardAlertFrame::Instance()->ShowCBReward(m); });
    });
    Messages::on<MSG_RESP_CONSORTIA_BATTLE_REPORT>([=](auto& m) {
        battle->Server_RespConsortiaBattleReport(m);
        ConsortiaBattleFrame::Instance()->RespReport();
    });
}

void addGuildActivity(GuildBattle* battle) {
    ConsortiaActivityFrame::add(
        GuildActivityBattle,
        {.state = [=] { return stateOf(*battle); },
         .ask =
             [=] {
                 if (!battle->IsConsortiaBattleInit()) battle->MyRequestConsortiaBattleTime();
             },
         .enter = [](FormBase* list) { ConsortiaBattleFrame::Instance()->Show(list); },
         .help = [](BaseFrame* list) { EventHelpFrame::Instance()->Show(list, EventHelpGuildBattle); }});
}

}  // namespace

void InstallGuildBattle() {
    Screens::add("ConsortiaBattleFrame", [] { return ConsortiaBattleFrame::Instance(); });
    Screens::add("ConsortiaBattleMemberFrame", [] { return ConsortiaBattleMemberFrame::Instance(); });
    Screens::add("ConsortiaBattleReportFrame", [] { return ConsortiaBattleReportFrame::Instance(); });
    Screens::add("ConsortiaBattleWatchFrame", [] { return ConsortiaBattleWatchFrame::Instance(); });
    GuildBattle* battle = &*playerGuildBattle;
    GuildNews::left.listen([=] { battle->clear(); });
    // There may be a reward of the last season.
    GuildNews::onMembership([=](bool member) {
        if (member && !battle->IsConsortiaBattleInit()) battle->MyRequestConsortiaBattleTime();
    });
    handleAnswers(battle);
    GuildBattle::periodEnded.listen(askAgain);
    PlayerHub::on(PlayerHub::Tick::GuildBattle, [=](float seconds) {
        battle->tick(seconds);
        ConsortiaBattleFrame::Instance()->Update(seconds);
        // When the season has ended, nobody can be attacked any more.
        auto* members = ConsortiaBattleMemberFrame::Instance();
        if (members->IsShow() && !battle->IsConsortiaBattleValid()) members->Close();
    });
    PlayerHub::onRefreshUI([](float seconds) { ConsortiaBattleWatchFrame::Instance()->Update(seconds); });
    addGuildActivity(battle);
}
