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

namespace {

TEST_F(GameTest, an_unanswered_request_is_sent_again_later) {
    enterMainCity();
    until([] { return Guild::record().guildId == NoGuild; });
    RequestJoinConsortia(1);
    until([] { return Guild::isMember(); });

    constexpr float anHour = 3'600;
    const auto look = [](const char* screen, int tab = 0) {
        return [=] {
            Screens::close(screen, false);
            Screens::show(screen, {.tab = tab});
        };
    };
    const auto seasonEnds = [this] {
        MSG_RESP_CONSORTIA_BATTLE_TIME waits{};
        waits.userId = player->GetUserId();
        waits.seconds = uint32_t(anHour);
        receive(waits);
    };
    const struct {
        uint16_t request;
        std::function<void()> comes, later;  // cause the request, and cause it again
    } moments[] = {
        {Requests::AskForFriends, [=] { playerFriends->clear(false), look("InvitationNotifysFrame")(); },
         look("InvitationNotifysFrame")},
        {Requests::AskForPedlars,
         [] { Player_Npc::Instance()->RefreshDailyData(), Player_Npc::Instance()->Update(anHour); },
         [] { Player_Npc::Instance()->Update(anHour); }},
        {Requests::AskForSignIn, [=] { signIn->_setNeedReqSign(), look("CashRewardFrame", SignInTab)(); },
         look("CashRewardFrame", SignInTab)},
        {Requests::AskForCampSteps, [] { playerCamp->RefreshDailyData(), playerCamp->Update(anHour); },
         [] { playerCamp->Update(anHour); }},
        {Requests::AskForBest3Time,
         [] { BestOfThree::Instance()->clear(), BestOfThree::Instance()->GoToBest3Racing(); },
         [] { BestOfThree::Instance()->GoToBest3Racing(); }},
        {Requests::AskForRelics, [=] { receive(MSG_RESP_HALLOW_INFO{}), look("HeroHallowFrame")(); },
         look("HeroHallowFrame")},
        {Requests::AskForFinalScore, seasonEnds, look("ConsortiaBattleFrame")},
        {Requests::AskForFinalRanks, seasonEnds, look("ConsortiaBattleFrame")},
        {Requests::AskForWorldBoss, [=] { WorldBossMgr::Instance()->Clear(), look("WorldBossFrame")(); },
         [] { WorldBossMgr::Instance()->Update(1); }},
        {Requests::AskForNests, [=] { Player_Pet::Instance()->Clear(), look("PetHatcheryFrame")(); },
         look("PetHatcheryFrame")},
    };
    for (const auto& [request, comes, later] : moments) {
        server.answer(request, [](const SampleServer::Request&) {});
        for (const auto& moment : {comes, later}) {
            const int asked = server.count(request);
            moment();
            frame(10);
            EXPECT_GT(server.count(request), asked) << request << (&moment == &comes ? "" : " again");
            RequestLock::advance(16);  // after 15 seconds the request may be sent again
        }
    }
    Screens::closeAll();
}

}  // namespace
