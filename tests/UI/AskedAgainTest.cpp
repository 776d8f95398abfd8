// Requests that the game sends by itself at certain moments. If one isn't answered, it is sent again at the
// next opportunity.
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"

TEST_F(GameTest, an_unanswered_request_is_sent_again_later) {
    enterMainCity();
    ASSERT_TRUE(until([] { return Guild::record().guildId == NoGuild; }));
    RequestJoinConsortia(1);
    ASSERT_TRUE(until([] { return Guild::isMember(); }));

    constexpr float anHour = 3'600;
    const auto reopen = [](const char* screen, int tab = 0) {
        return [=] {
            Screens::close(screen);
            Screens::show(screen, {.tab = tab});
        };
    };
    const auto openInvitations = reopen("InvitationNotifysFrame"),
               openSignIn = reopen("CashRewardFrame", SignInTab), openRelics = reopen("HeroHallowFrame"),
               openClubWar = reopen("ConsortiaBattleFrame"), openWorldBoss = reopen("WorldBossFrame"),
               openNests = reopen("PetHatcheryFrame");
    const auto endSeason = [this] {
        MSG_RESP_CONSORTIA_BATTLE_TIME waits{};
        waits.userId = player->GetUserId();
        waits.seconds = uint32_t(anHour);
        receive(waits);
    };
    const struct {
        uint16_t request;
        std::function<void()> cause, causeAgain;
    } moments[] = {
        {Requests::AskForFriends,
         [=] {
             playerFriends->clear(false);
             openInvitations();
         },
         openInvitations},
        {Requests::AskForPedlars,
         [] {
             Player_Npc::Instance()->RefreshDailyData();
             Player_Npc::Instance()->Update(anHour);
         },
         [] { Player_Npc::Instance()->Update(anHour); }},
        {Requests::AskForSignIn,
         [=] {
             signIn->_setNeedReqSign();
             openSignIn();
         },
         openSignIn},
        {Requests::AskForCampSteps,
         [] {
             playerCamp->RefreshDailyData();
             playerCamp->Update(anHour);
         },
         [] { playerCamp->Update(anHour); }},
        {Requests::AskForBest3Time,
         [] {
             BestOfThree::Instance()->clear();
             BestOfThree::Instance()->GoToBest3Racing();
         },
         [] { BestOfThree::Instance()->GoToBest3Racing(); }},
        {Requests::AskForRelics,
         [=] {
             receive(MSG_RESP_HALLOW_INFO{});
             openRelics();
         },
         openRelics},
        {Requests::AskForFinalScore, endSeason, openClubWar},
        {Requests::AskForFinalRanks, endSeason, openClubWar},
        {Requests::AskForWorldBoss,
         [=] {
             WorldBossMgr::Instance()->Clear();
             openWorldBoss();
         },
         [] { WorldBossMgr::Instance()->Update(1); }},
        {Requests::AskForNests,
         [=] {
             Player_Pet::Instance()->Clear();
             openNests();
         },
         openNests},
    };
    for (const auto& [request, cause, causeAgain] : moments) {
        server.answer(request, [](const SampleServer::Request&) {});  // never answers
        const auto isSentAfter = [&, request = request](const std::function<void()>& moment) {
            const int before = server.count(request);
            moment();
            frame(10);
            RequestLock::advance(16);  // after 15 seconds the request may be sent again
            return server.count(request) > before;
        };
        EXPECT_TRUE(isSentAfter(cause)) << request;
        EXPECT_TRUE(isSentAfter(causeAgain)) << request << " again";
    }
    Screens::closeAll();
}
