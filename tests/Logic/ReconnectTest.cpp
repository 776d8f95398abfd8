// A lost connection to the game server: it is resumed, or the player logs in again.
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Start/Connection.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetClient.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "server/Guild.h"
#include "server/Mail.h"
#include "server/Purse.h"
#include "server/Raid.h"
#include "server/World.h"
#include "tests/Logic/LoginTest.h"

namespace {

struct ReconnectTest : LoginTest {
    // Logs in, and waits until the server has got the last request of the login.
    testing::AssertionResult loadsTown() {
        if (const auto result = logsIn(); !result) return result;
        return until([this] { return server.count(Requests::LoadTown) == 1; });
    }
    static constexpr int FrameTime = 33;  // milliseconds
};

TEST_F(ReconnectTest, after_a_lost_connection_the_player_can_log_in_again) {
    server.mayResume = false;
    ASSERT_TRUE(logsIn());
    player->AttackPlayer(sample::FirstSimulated);
    constexpr int battleSpeed = 4;
    const auto* animations = QZ_SAME_NAME::ActionManager::GetInstance();
    Stage::Instance()->SetSpeedUp(battleSpeed);
    ASSERT_TRUE(until([=] { return animations->GetSpeedUp() == battleSpeed; }));
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));

    pressOk();
    EXPECT_EQ(game->GetState(), StateLogin);
    EXPECT_EQ(animations->GetSpeedUp(), 1);
    EXPECT_EQ(player->GetBuildingCount(), 0u);
    EXPECT_FALSE(player->GetBattleRequest());
    EXPECT_EQ(GameStateMgr::Instance()->depth(), 0u);
    ASSERT_TRUE(inCity());
    EXPECT_EQ(player->GetName(), "Tilda");
}

TEST_F(ReconnectTest, simulated_players_take_revenge_while_the_connection_is_lost) {
    server.mayResume = false;
    ASSERT_TRUE(logsIn());
    sample::Account& me = server.account();
    const size_t letters = me.get<sample::Mail>().reports.size();
    auto& grudges = me.get<sample::Grudges>();
    // The player has raided this neighbour twice.
    grudges.against = {sample::FirstSimulated, sample::FirstSimulated};
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    grudges.lastMinute -= 10;  // ten minutes pass
    pressOk();
    ASSERT_TRUE(inCity());
    ASSERT_EQ(me.get<sample::Mail>().reports.size(), letters + 1);
    EXPECT_EQ(me.get<sample::Mail>().reports.front().userId, sample::FirstSimulated);
    EXPECT_TRUE(until([] { return playerMail->attacks().count == 1; }));  // the player is told at once
    EXPECT_TRUE(grudges.against.empty());                                 // one raid is his revenge for both
}

TEST_F(ReconnectTest, the_log_tells_in_few_lines_what_happened_and_contains_no_keys) {
    server.connectionKey = "SecretOfHers";
    testing::internal::CaptureStderr();
    EXPECT_TRUE(loadsTown());
    server.hangUp();
    EXPECT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    NetMessage::Instance()->CheckWeakNet(FrameTime);
    EXPECT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    const std::string log = testing::internal::GetCapturedStderr();
    for (const char* line : {" login: player 1001 plays at ", " state: main city\n", " connection: lost",
                             " connection: resumed\n"})
        EXPECT_THAT(log, testing::HasSubstr(line));
    for (const std::string& secret : {server.connectionKey, AuthManager::Instance()->GetAccessKey()})
        EXPECT_THAT(log, testing::Not(testing::HasSubstr(secret)));
    EXPECT_LT(std::ranges::count(log, '\n'), 12) << log;
}

TEST_F(ReconnectTest, a_lost_connection_can_be_resumed) {
    ASSERT_TRUE(loadsTown());
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    NetMessage::Instance()->CheckWeakNet(FrameTime);
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    RequestActive();
    EXPECT_TRUE(until([this] { return server.count(Requests::KeepAlive) == 1; }));
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(server.count(Requests::LogInToGame), 1);
}

TEST_F(ReconnectTest, messages_for_the_old_connection_arrive_by_the_new_one) {
    ASSERT_TRUE(loadsTown());
    // At first the old connection is still open for the server, later it is lost for both.
    for (const bool serverKnows : {false, true}) {
        SCOPED_TRACE(serverKnows);
        const int64_t expected = player->GetMoney() + 711;
        if (serverKnows) {
            server.hangUp();
            ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
        }
        earn(server.account(), sample::Coins, 711);
        if (!serverKnows) RespConnectClose();
        for (int i = 0; i < 40 && g_GameSrvConnetState != LinkConnecting; ++i) {
            NetMessage::Instance()->CheckWeakNet(FrameTime);
            frames();
        }
        EXPECT_TRUE(until([=, this] { return player->GetMoney() == expected; }));
    }
}

TEST_F(ReconnectTest, messages_arrive_that_were_sent_while_the_server_noticed_the_loss) {
    ASSERT_TRUE(loadsTown());
    const int64_t expected = player->GetMoney() + 711;
    earn(server.account(), sample::Coins, 711);
    RespConnectClose();
    NetMessage::Instance()->CheckWeakNet(FrameTime);  // closes the old connection
    server.step();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    EXPECT_TRUE(until([=, this] { return player->GetMoney() == expected; }));
}

TEST_F(ReconnectTest, a_visit_or_mode_begins_although_the_connection_was_lost_just_before) {
    ASSERT_TRUE(loadsTown());
    RequestJoinConsortia(sample::SoupClub);
    ASSERT_TRUE(until([] { return Guild::isMember(); }));
    constexpr bool revive = false;
    const struct {
        int state;
        std::function<void()> begin;
    } modes[] = {
        {StateVisit, [this] { player->VisitPlayer(sample::FirstSimulated, EntranceFriends); }},
        {StateFriendBattle,
         [=] { playerFriends->PlayerFriend(sample::FirstSimulated + 2, EntranceFriends, revive); }},
        {StateGuildDomain, [] { GetConsortiaPlayer()->GoToDomain(Guild::record()); }},
    };
    for (const auto& [state, begin] : modes) {
        SCOPED_TRACE(state);
        server.hangUp();
        ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
        begin();
        ASSERT_TRUE(
            until([=, this] { return game->GetState() == state && !InterludeFrame::Instance()->IsShow(); }));
        game->SetGameState(StateMainCity);
    }
}

TEST_F(ReconnectTest, a_window_shows_its_list_although_it_was_opened_while_the_connection_was_lost) {
    ASSERT_TRUE(loadsTown());
    const struct {
        const char* window;
        uint16_t request;
    } lists[] = {{"RacingFrame", Requests::AskForRaces},  // opens only with the answer
                 {"EmailFrame", Requests::OpenLetters},
                 {"RankFrame", Requests::AskForRanks},
                 {"MyConsortiaFrame", numberOf<MSG_REQUEST_RANKCONSORTIA>},
                 {"GiftBagFrame", Requests::AskForGifts},
                 {"SlotMachineFrame", Requests::AskForReels}};
    for (const auto& [window, request] : lists) {
        SCOPED_TRACE(window);
        const int before = server.count(request);
        Screens::closeAll();
        server.hangUp();
        ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
        Screens::show(window);
        EXPECT_TRUE(
            until([=, this, id = request] { return server.count(id) > before && Screens::isShown(window); }));
    }
}

TEST_F(ReconnectTest, a_connection_that_is_lost_again_soon_can_still_be_resumed) {
    ASSERT_TRUE(loadsTown());
    for (const int lines : {1, 2, 3}) {
        SCOPED_TRACE(lines);
        server.hangUp();
        ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
        RequestChat(MSG_REQUEST_SOCIAL_CHAT::World, "Hello?");
        RequestPetEggSpeedHelpInfo();  // has its sequence number in another place than most requests
        ASSERT_TRUE(until([=, this] { return server.count(Requests::AskWhomToWarm) == lines; }));
    }
    EXPECT_EQ(server.count(Requests::Talk), 3);
    EXPECT_EQ(server.count(Requests::LogInToGame), 1);
}

TEST_F(ReconnectTest, a_battle_begins_that_was_requested_just_before_the_connection_was_back) {
    ASSERT_TRUE(loadsTown());
    Screens::show("FriendsFrame");
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    NetMessage::Instance()->CheckWeakNet(FrameTime);
    constexpr bool revive = false;
    playerFriends->PlayerFriend(sample::FirstSimulated, EntranceFriends, revive);
    EXPECT_TRUE(until([this] { return game->GetState() == StateFriendBattle; }));
}

// If the session were resumed, the game would repeat requests, and the player would pay for them twice.
TEST_F(ReconnectTest, a_session_is_not_resumed_after_a_login_on_another_device) {
    ASSERT_TRUE(loadsTown());
    CNetClient other;
    other.SetHost("127.0.0.1", server.gamePort());
    constexpr int seconds = 3;
    other.Connect(seconds);
    ASSERT_TRUE(until([&] {
        other.Process();
        return !other.IsConnecting();
    }));
    MSG_REQUEST_GAMELOGIN login{};
    login.userId = player->GetUserId();
    std::memcpy(login.ticket, NetMessage::Instance()->gameServer.ticket, sizeof login.ticket);
    ASSERT_TRUE(other.SendMsg(&login, sizeof login));
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    NetMessage::Instance()->CheckWeakNet(FrameTime);
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    EXPECT_EQ(server.count(Requests::LoadTown), 1);
    pressOk();
    EXPECT_TRUE(inCity());
}

}  // namespace
