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
        {1225, [=] { playerFriends->clear(false), look("InvitationNotifysFrame")(); },
         look("InvitationNotifysFrame")},
        {1349, [] { Player_Npc::Instance()->RefreshDailyData(), Player_Npc::Instance()->Update(anHour); },
         [] { Player_Npc::Instance()->Update(anHour); }},
        {1650, [=] { signIn->_setNeedReqSign(), look("CashRewardFrame", SignInTab)(); },
         look("CashRewardFrame", SignInTab)},
        {1826, [] { playerCamp->RefreshDailyData(), playerCamp->Update(anHour); },
         [] { playerCamp->Update(anHour); }},
        {2801, [] { BestOfThree::Instance()->clear(), BestOfThree::Instance()->GoToBest3Racing(); },
         [] { BestOfThree::Instance()->GoToBest3Racing(); }},
        {2900, [=] { receive(MSG_RESP_HALLOW_INFO{}), look("HeroHallowFrame")(); }, look("HeroHallowFrame")},
        {3115, seasonEnds, look("ConsortiaBattleFrame")},
        {3117, seasonEnds, look("ConsortiaBattleFrame")},
        {3300, [=] { WorldBossMgr::Instance()->Clear(), look("WorldBossFrame")(); },
         [] { WorldBossMgr::Instance()->Update(1); }},
        {3413, [=] { Player_Pet::Instance()->Clear(), look("PetHatcheryFrame")(); },
         look("PetHatcheryFrame")},
    };
    for (const auto& [request, comes, later] : moments) {
        server.answer(request, [](const SampleServer::Request&) {});
        for (const auto& moment : {comes, later}) {
            const int asked = server.count(request);
            moment();
            frame(10);
            EXPECT_GT(server.count(request), asked) << request << (&moment == &comes ? "" : " again");
            RequestLock::advance(16);  // until the lock for lost answers has expired
        }
    }
    Screens::closeAll();
}

}  // namespace
