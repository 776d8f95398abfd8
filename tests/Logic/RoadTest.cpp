// The login, from the first frame to the town, with the sample server.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Auth/VekUms.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Encrypt/MD5.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Start/Connection.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetClient.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Update/UpdateFrame.h"
#include "engine/files/Files.h"
#include "server/Mail.h"
#include "server/Purse.h"
#include "server/Raid.h"
#include "server/World.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

struct RoadTest : GameTest {
    bool inCity() {
        return until([this] { return game->GetState() == StateMainCity; });
    }
};

TEST_F(RoadTest, the_game_logs_in_and_opens_the_town) {
    static std::vector<int> states;
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) { states.push_back(to.state); });
    enterMainCity();
    std::erase(states, StateLogin);  // the game may be in this state already
    EXPECT_EQ(states, (std::vector<int>{StateLoading, StateMainCity}));

    std::map<uint16_t, size_t> sizes;
    std::vector<uint16_t> order;
    for (const auto& request : server.requests) {
        if (request.id == Requests::KeepAlive) continue;  // sent now and then
        if (sizes.emplace(request.id, request.bytes.size()).second) order.push_back(request.id);
        EXPECT_EQ(server.count(request.id), 1) << request.id;
    }
    using namespace Requests;
    EXPECT_EQ(order, (std::vector<uint16_t>{LogIn, LogInToGame, TellLanguage, LoadTown, AskForFriendStatus}));
    EXPECT_EQ(sizes, (std::map<uint16_t, size_t>{{LogIn, 480},
                                                 {LogInToGame, 1024},
                                                 {TellLanguage, 24},
                                                 {LoadTown, 8},
                                                 {AskForFriendStatus, 264}}));

    const engine::Node* home = SceneManager::GetInstance()->GetSelfScene()->GetMapLayer();
    EXPECT_TRUE(home && home->isEntered());

    EXPECT_EQ(player->GetName(), "Tilda");
    EXPECT_EQ(player->GetMoney(), 180'000);
    EXPECT_EQ(player->GetCredit(), 2'500);
    EXPECT_EQ(player->GetLevel(), 24);
    EXPECT_EQ(player->GetBattlePower(), 24'600u);

    ASSERT_GE(player->GetHeroList().size(), 10u);
    EXPECT_EQ(player->GetHeroById(1)->GetLvl(), 20u);
    EXPECT_EQ(player->GetHeroById(8)->GetLvl(), 1u);
    EXPECT_TRUE(player->GetPetInfoById(40001));
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(Hourglass5), 10);
    constexpr uint16_t keepsakeOfTamParcel = 6731;
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(keepsakeOfTamParcel), 8);
}

TEST_F(RoadTest, messages_may_arrive_in_any_order_and_in_pieces) {
    login();
    ASSERT_TRUE(inCity());
    for (bool roleInfoFirst : {false, true})
        for (size_t bytes : {size_t(41), size_t(700), ~size_t(0)}) {
            SCOPED_TRACE(testing::Message() << roleInfoFirst << ' ' << bytes);
            server.roleInfoFirst = roleInfoFirst;
            server.bytesAStep = bytes;
            LoginAgain();
            ASSERT_TRUE(inCity());
            EXPECT_TRUE(game->loadQueue().finished(LoadHomeMap));
            EXPECT_TRUE(game->loadQueue().finished(LoadBuildings));
            EXPECT_EQ(player->GetMoney(), 180'000);
            // The last messages may arrive after the town has opened.
            EXPECT_TRUE(until([this] { return player->GetTrainedSoldiers().size() == 3; }));
        }
}

TEST_F(RoadTest, player_data_that_is_too_short_is_ignored) {
    login();
    ASSERT_TRUE(inCity());
    server.send(Frame(numberOf<MSG_RESP_ROLEINFO>, 12).bytes);
    for (int i = 0; i < 50; ++i) frame();
    EXPECT_EQ(player->GetName(), "Tilda");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(RoadTest, without_a_configuration_server_the_saved_configuration_is_used) {
    login();
    ASSERT_TRUE(inCity());  // this saves the configuration
    configure({"http://127.0.0.1:1", "http://127.0.0.1:1", "http://127.0.0.1:1"});
    LoginAgain();
    ASSERT_TRUE(inCity());

    // A damaged configuration can't be used.
    engine::writeFile(engine::writablePath() + "server.cfg", "<Config><LoginServer>");
    LoginAgain();
    EXPECT_TRUE(until([] { return alert() == AlertNoConnection; }));
    EXPECT_TRUE(LoginFrame::Instance()->tips().ends_with("(4)"));
}

TEST_F(RoadTest, the_game_can_log_in_with_the_configuration_of_test_servers) {
    clientConfig().serverConfigs = {serverAddress + "/appconf/4071183305/server_config_test"};
    login();
    EXPECT_TRUE(inCity());
}

TEST_F(RoadTest, values_missing_in_a_configuration_stay_as_they_were) {
    const std::string servers = "<LoginServer><Server><Ip>127.0.0.1</Ip><Port>" +
                                std::to_string(server.loginPort()) + "</Port></Server></LoginServer>";
    // This configuration names no server, so that the game loads the next one as well.
    server.documents["/closed/server.cfg"] =
        "<Config><Update><isMaintain>1</isMaintain><Message>Back at nine.</Message>"
        "<bulletin_content>Soup!</bulletin_content></Update></Config>";
    server.documents["/open/server.cfg"] =
        "<Config><Update><bulletin_content/></Update>" + servers + "</Config>";
    UpdateFrame::Instance()->InitPackageUrl(serverAddress + "/hill.zip", "9.0.0");
    login();
    ASSERT_TRUE(inCity());
    configure({serverAddress + "/closed", serverAddress + "/open"});
    LoginAgain();
    // The lock for maintenance isn't kept: each configuration has to contain it.
    ASSERT_TRUE(inCity());
    EXPECT_FALSE(AnnounceFrame::Instance()->IsShow());
    EXPECT_EQ(game->serverConfig().maintenanceText, "Back at nine.");
    EXPECT_EQ(game->serverConfig().bulletin, "");  // removed by the second configuration

    // A configuration never starts the download of a package.
    game->SetGameState(StateUpdate);
    frame(30);
    EXPECT_EQ(std::count(server.urls.begin(), server.urls.end(), "/hill.zip"), 0);
}

TEST_F(RoadTest, an_old_client_is_told_to_update) {
    struct Case {
        const char* update;
        int announcement;
    };
    for (Case c :
         {Case{"<version_prompt>1.3.0</version_prompt>", AnnounceMustUpdate},
          {"<version>1.3.0</version>", AnnounceUpdate},
          {"<version>1.3.0</version><isUpdate>1</isUpdate>", AnnounceMustUpdate},
          {"<isMaintain>1</isMaintain><VEKIDWhiteList>salt,ffff</VEKIDWhiteList>", AnnounceMaintenance}}) {
        server.update = c.update;
        game->SetConSrvStep(ConnectNone, true);
        AuthManager::Instance()->SetUserId(0);
        AnnounceFrame::Instance()->Close();
        login();
        EXPECT_TRUE(until([] { return AnnounceFrame::Instance()->IsShow(); })) << c.update;
        EXPECT_EQ(AnnounceFrame::Instance()->type(), c.announcement) << c.update;
    }
    for (int i = 0; i < 100; ++i) frame();
    EXPECT_EQ(server.count(Requests::LogIn), 0);

    // The button of the announcement begins a new login. During the maintenance, only players on the white
    // list get in.
    server.update = "<isMaintain>1</isMaintain><VEKIDWhiteList>salt,ffff," + CMD5::MDString("salt1001") +
                    "</VEKIDWhiteList><VersionNum>" + PlatformImpl::getInstance()->GameVersion() +
                    "</VersionNum>";
    clientConfig().homePage = "https://example.org/heroes";
    game->SetConSrvStep(ConnectNone, true);
    game->ConnectLoginSrv();
    EXPECT_TRUE(inCity());
    EXPECT_TRUE(IsHeroPropWebShowOpen());  // the configuration was written for this version
    clientConfig().homePage.clear();
}

TEST_F(RoadTest, after_a_lost_connection_the_player_can_log_in_again) {
    server.mayResume = false;
    login();
    ASSERT_TRUE(inCity());
    player->AttackPlayer(sample::FirstSimulated);
    const auto* animations = QZ_SAME_NAME::ActionManager::GetInstance();
    Stage::Instance()->SetSpeedUp(4);
    ASSERT_TRUE(until([=] { return animations->GetSpeedUp() == 4; }));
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

TEST_F(RoadTest, simulated_players_take_revenge_while_the_connection_is_lost) {
    server.mayResume = false;
    login();
    ASSERT_TRUE(inCity());
    sample::Account& me = server.account();
    const size_t letters = me.get<sample::Mail>().reports.size();
    auto& grudges = me.get<sample::Grudges>();
    grudges.against = {sample::FirstSimulated, sample::FirstSimulated};
    server.hangUp();
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    grudges.lastMinute -= 10;
    pressOk();
    ASSERT_TRUE(inCity());
    ASSERT_EQ(me.get<sample::Mail>().reports.size(), letters + 1);
    EXPECT_EQ(me.get<sample::Mail>().reports.front().userId, sample::FirstSimulated);
    EXPECT_TRUE(until([] { return playerMail->attacks().count == 1; }));  // the player is told at once
    EXPECT_TRUE(grudges.against.empty());  // a player who was robbed twice raids back only once
}

TEST_F(RoadTest, a_lost_connection_can_be_resumed) {
    login();
    ASSERT_TRUE(inCity());
    ASSERT_TRUE(until([this] { return server.count(Requests::LoadTown) == 1; }));
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    NetMessage::Instance()->CheckWeakNet(33);
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    RequestActive();
    EXPECT_TRUE(until([this] { return server.count(Requests::KeepAlive) == 1; }));
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(server.count(Requests::LogInToGame), 1);
}

TEST_F(RoadTest, messages_for_the_old_connection_arrive_by_the_new_one) {
    login();
    ASSERT_TRUE(inCity());
    ASSERT_TRUE(until([this] { return server.count(Requests::LoadTown) == 1; }));
    // The server does nothing meanwhile, so that for it the old connection is still open.
    earn(server.account(), sample::Coins, 711);
    RespConnectClose();
    for (int i = 0; i < 40 && g_GameSrvConnetState != LinkConnecting; ++i) {
        NetMessage::Instance()->CheckWeakNet(33);
        frames();
    }
    EXPECT_TRUE(until([this] { return player->GetMoney() == 180'711; }));
}

// If the session were resumed, the game would repeat requests, and the player would pay for them twice.
TEST_F(RoadTest, a_session_is_not_resumed_after_a_login_on_another_device) {
    login();
    ASSERT_TRUE(inCity());
    ASSERT_TRUE(until([this] { return server.count(Requests::LoadTown) == 1; }));
    CNetClient other;
    other.SetHost("127.0.0.1", server.gamePort());
    other.Connect(3);
    ASSERT_TRUE(until([&] { return other.Process(), !other.IsConnecting(); }));
    MSG_REQUEST_GAMELOGIN m{};
    m.userId = player->GetUserId();
    std::memcpy(m.ticket, NetMessage::Instance()->gameServer.ticket, sizeof m.ticket);
    ASSERT_TRUE(other.SendMsg(&m, sizeof m));
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    NetMessage::Instance()->CheckWeakNet(33);
    ASSERT_TRUE(until([] { return alert() == AlertConnectionLost; }));
    EXPECT_EQ(server.count(Requests::LoadTown), 1);
    pressOk();
    EXPECT_TRUE(inCity());
}

TEST_F(RoadTest, a_connection_key_ends_at_its_first_zero) {
    server.connectionKey = {"ab\0cdefghijk", 12};
    login();
    ASSERT_TRUE(until([this] { return server.count(Requests::TellLanguage) == 1; }));
    int64_t user = 0;
    for (const auto& request : server.requests)
        if (request.id == Requests::TellLanguage) std::memcpy(&user, request.bytes.data() + 8, sizeof user);
    EXPECT_EQ(user, 1001);
}

TEST_F(RoadTest, an_account_that_the_login_server_refuses_is_replaced) {
    server.knowsAccount = false;
    server.loginRefused = [this] {
        server.account().get<sample::Profile>().device.clear();
        server.knowsAccount = true, server.guest = 1002;
    };
    login();
    ASSERT_TRUE(inCity());
    EXPECT_EQ(player->GetUserId(), 1002);
    EXPECT_EQ(server.count(Requests::LogIn), 2);
}

TEST_F(RoadTest, a_player_who_postpones_an_update_gets_in_at_the_second_attempt) {
    server.update = "<version>1.3.0</version>";
    server.knowsAccount = false;
    server.loginRefused = [this] { server.knowsAccount = true; };
    login();
    AnnounceFrame* news = AnnounceFrame::Instance();
    ASSERT_TRUE(until([=] { return news->IsShow(); }));
    tap(news, "FrameCanvs.FuncBtn_3");
    EXPECT_TRUE(inCity());
    EXPECT_EQ(server.count(Requests::LogIn), 2);
}

TEST_F(RoadTest, each_refusal_of_the_game_server_shows_its_alert) {
    enum : uint8_t { Busy = 2, UnknownResult = 5, WrongClient = 8 };
    struct Case {
        uint8_t result;
        int alert;
    };
    for (Case c :
         {Case{WrongClient, AlertClientRefused}, {Busy, AlertWaitAndRetry}, {UnknownResult, AlertNoAnswer}}) {
        SCOPED_TRACE(int(c.result));
        server.gameLoginResult = c.result;
        FrameManager::Instance()->CloseAllFrame();
        game->SetConSrvStep(ConnectNone, true);
        AuthManager::Instance()->SetUserId(0);
        login();
        EXPECT_TRUE(until([&] { return alert() == c.alert; }));
    }
}

TEST_F(RoadTest, unreachable_servers_lead_to_an_alert) {
    server.namedLoginPort = 1;
    login();
    EXPECT_TRUE(until([&] { return alert() == AlertConnectionLost; }));
    EXPECT_EQ(game->GetConSrvStep(), ConnectNone);
    EXPECT_EQ(server.count(Requests::LogIn), 0);
}

TEST_F(RoadTest, every_address_of_the_account_service_is_tried_once) {
    VekUms::Instance().addresses.assign(4, server.httpAddress());
    server.failing["/public/guest_user_login_vek"] = 500;
    login();
    EXPECT_TRUE(until([&] { return alert() == AlertNoConnection; }));
    EXPECT_EQ(server.urls.size(), 4u);
    EXPECT_TRUE(LoginFrame::Instance()->tips().ends_with("(4)"));
    EXPECT_NE(server.urls[0].find("m_guest=a+device&m_key="), std::string::npos) << server.urls[0];
}

TEST_F(RoadTest, ok_in_the_alert_logs_in_when_the_account_server_is_back) {
    server.failing["/public/guest_user_login_vek"] = 500;
    login();
    ASSERT_TRUE(until([&] { return alert() == AlertNoConnection; }));
    server.failing.clear();
    pressOk();
    EXPECT_TRUE(inCity());
    EXPECT_EQ(player->GetUserId(), 1001);
    EXPECT_EQ(server.count(Requests::LogIn), 1);  // no login is sent without an account
}

TEST_F(RoadTest, starting_as_a_new_guest_leads_to_another_town_and_back) {
    enterMainCity();
    ASSERT_EQ(player->GetUserId(), sample::Tilda);
    for (int64_t next : {sample::Pim, sample::Tilda}) {
        SCOPED_TRACE(next);
        Alerts::ask(AlertPlayAsGuest);
        pressOk();
        EXPECT_TRUE(until([&] {
            return player->GetUserId() == next && player->IsLogined() && game->GetState() == StateMainCity;
        }));
    }
}

}  // namespace
