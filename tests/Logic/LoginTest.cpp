// The login, from the first frame to the town, with the sample server.
#include "tests/Logic/LoginTest.h"

#include "Classes/Auth/VekUms.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Encrypt/MD5.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "Classes/UI/Update/UpdateFrame.h"
#include "engine/files/Files.h"
#include "server/World.h"
#include "tests/support/Frame.h"

namespace {

TEST_F(LoginTest, the_game_logs_in_and_opens_the_town) {
    static std::vector<int> states;  // outlives the test, as listeners are never removed
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) { states.push_back(to.state); });
    enterMainCity();
    std::erase(states, StateLogin);  // the game may be in this state already
    EXPECT_EQ(states, (std::vector<int>{StateLoading, StateMainCity}));
    const engine::Node* home = SceneManager::GetInstance()->GetSelfScene()->GetMapLayer();
    EXPECT_TRUE(home && home->isEntered());
}

TEST_F(LoginTest, a_login_needs_five_requests_in_this_order) {
    enterMainCity();
    std::map<uint16_t, size_t> sizes;  // sizes in bytes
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
}

TEST_F(LoginTest, the_player_gets_her_resources_heroes_and_items) {
    enterMainCity();
    EXPECT_EQ(player->GetName(), "Tilda");
    EXPECT_EQ(player->GetMoney(), 180'000);
    EXPECT_EQ(player->GetCredit(), 2'500);
    EXPECT_EQ(player->GetLevel(), 24);
    EXPECT_EQ(player->GetBattlePower(), 24'600u);

    ASSERT_GE(player->GetHeroList().size(), 10u);
    EXPECT_EQ(player->GetHeroById(1)->GetLvl(), 20u);
    EXPECT_EQ(player->GetHeroById(8)->GetLvl(), 1u);
    constexpr int teapotSnail = 40001;
    EXPECT_TRUE(player->GetPetInfoById(teapotSnail));
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(Hourglass5), 10);
    constexpr uint16_t keepsakeOfTamParcel = 6731;
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(keepsakeOfTamParcel), 8);
}

TEST_F(LoginTest, messages_may_arrive_in_any_order_and_in_pieces) {
    ASSERT_TRUE(logsIn());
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

TEST_F(LoginTest, player_data_that_is_too_short_is_ignored) {
    ASSERT_TRUE(logsIn());
    constexpr size_t length = 12;  // ends within the player's id
    server.send(Frame(numberOf<MSG_RESP_ROLEINFO>, length).bytes);
    frame(50);
    EXPECT_EQ(player->GetName(), "Tilda");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(LoginTest, without_a_configuration_server_the_saved_configuration_is_used) {
    ASSERT_TRUE(logsIn());  // this saves the configuration
    const std::string unreachable = "http://127.0.0.1:1";
    configure({unreachable, unreachable, unreachable});
    LoginAgain();
    ASSERT_TRUE(inCity());

    // A damaged configuration can't be used.
    engine::writeFile(engine::writablePath() + "server.cfg", "<Config><LoginServer>");
    LoginAgain();
    EXPECT_TRUE(until([] { return alert() == AlertNoConnection; }));
    // The number of attempts: three servers, and the saved configuration.
    EXPECT_TRUE(LoginFrame::Instance()->tips().ends_with("(4)"));
}

TEST_F(LoginTest, the_game_can_log_in_with_the_configuration_of_test_servers) {
    clientConfig().serverConfigs = {serverAddress + "/appconf/4071183305/server_config_test"};
    EXPECT_TRUE(logsIn());
}

TEST_F(LoginTest, values_missing_in_a_configuration_stay_as_they_were) {
    const std::string servers = "<LoginServer><Server><Ip>127.0.0.1</Ip><Port>" +
                                std::to_string(server.loginPort()) + "</Port></Server></LoginServer>";
    // This configuration names no server, so that the game loads the next one as well.
    server.documents["/closed/server.cfg"] =
        "<Config><Update><isMaintain>1</isMaintain><Message>Back at nine.</Message>"
        "<bulletin_content>Soup!</bulletin_content></Update></Config>";
    server.documents["/open/server.cfg"] =
        "<Config><Update><bulletin_content/></Update>" + servers + "</Config>";
    UpdateFrame::Instance()->InitPackageUrl(serverAddress + "/hill.zip", "9.0.0");
    ASSERT_TRUE(logsIn());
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

TEST_F(LoginTest, an_old_client_is_told_to_update) {
    const std::pair<const char*, int> cases[] = {
        {"<version_prompt>1.3.0</version_prompt>", AnnounceMustUpdate},
        {"<version>1.3.0</version>", AnnounceUpdate},
        {"<version>1.3.0</version><isUpdate>1</isUpdate>", AnnounceMustUpdate},
        {"<isMaintain>1</isMaintain><VEKIDWhiteList>salt,ffff</VEKIDWhiteList>", AnnounceMaintenance}};
    for (auto [update, announcement] : cases) {
        server.update = update;
        forgetLogin();
        AnnounceFrame::Instance()->Close();
        login();
        EXPECT_TRUE(until([] { return AnnounceFrame::Instance()->IsShow(); })) << update;
        EXPECT_EQ(AnnounceFrame::Instance()->type(), announcement) << update;
    }
    frame(100);
    EXPECT_EQ(server.count(Requests::LogIn), 0);
}

TEST_F(LoginTest, players_on_the_white_list_get_in_during_the_maintenance) {
    server.update = "<isMaintain>1</isMaintain><VEKIDWhiteList>salt,ffff</VEKIDWhiteList>";
    login();
    ASSERT_TRUE(until([] { return AnnounceFrame::Instance()->IsShow(); }));
    server.update = "<isMaintain>1</isMaintain><VEKIDWhiteList>salt,ffff," + CMD5::MDString("salt1001") +
                    "</VEKIDWhiteList><VersionNum>" + PlatformImpl::getInstance()->GameVersion() +
                    "</VersionNum>";
    clientConfig().homePage = "https://example.org/heroes";
    // The button of the announcement does the same.
    game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    game->ConnectLoginSrv();
    EXPECT_TRUE(inCity());
    EXPECT_TRUE(IsHeroPropWebShowOpen());  // the configuration was written for this version
    clientConfig().homePage.clear();
}

TEST_F(LoginTest, a_connection_key_ends_at_its_first_zero) {
    server.connectionKey = {"ab\0cdefghijk", 12};
    login();
    ASSERT_TRUE(until([this] { return server.count(Requests::TellLanguage) == 1; }));
    // The server can read the request only if it has the same key as the game.
    EXPECT_EQ(server.last<MSG_REQUEST_LANGUAGE>().userId, sample::Tilda);
}

TEST_F(LoginTest, an_account_that_the_login_server_refuses_is_replaced) {
    server.knowsAccount = false;
    server.loginRefused = [this] {
        server.account().get<sample::Profile>().device.clear();
        server.knowsAccount = true;
        server.guest = sample::Pim;
    };
    ASSERT_TRUE(logsIn());
    EXPECT_EQ(player->GetUserId(), sample::Pim);
    EXPECT_EQ(server.count(Requests::LogIn), 2);
}

TEST_F(LoginTest, a_player_who_postpones_an_update_gets_in_at_the_second_attempt) {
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

TEST_F(LoginTest, each_refusal_of_the_game_server_shows_its_alert) {
    using Login = MSG_RESP_GAMESERVERLOGIN;
    constexpr uint8_t unknown = 5;  // `Login::Result` has no such value
    const std::pair<uint8_t, int> refusals[] = {{Login::ClientRefused, AlertClientRefused},
                                                {Login::Busy, AlertWaitAndRetry},
                                                {unknown, AlertNoAnswer}};
    for (auto [result, shown] : refusals) {
        SCOPED_TRACE(int(result));
        server.gameLoginResult = result;
        FrameManager::Instance()->CloseAllFrame();
        forgetLogin();
        login();
        EXPECT_TRUE(until([shown = shown] { return alert() == shown; }));
    }
}

TEST_F(LoginTest, unreachable_servers_lead_to_an_alert) {
    server.namedLoginPort = 1;
    login();
    EXPECT_TRUE(until([&] { return alert() == AlertConnectionLost; }));
    EXPECT_EQ(game->GetConSrvStep(), ConnectNone);
    EXPECT_EQ(server.count(Requests::LogIn), 0);
}

// The address at which the account service registers a guest, and what it answers while it is broken.
constexpr const char* GuestLogin = "/public/guest_user_login_vek";
constexpr int ServerError = 500;

TEST_F(LoginTest, every_address_of_the_account_service_is_tried_once) {
    constexpr size_t addresses = 4;
    VekUms::Instance().addresses.assign(addresses, server.httpAddress());
    server.failing[GuestLogin] = ServerError;
    login();
    EXPECT_TRUE(until([&] { return alert() == AlertNoConnection; }));
    EXPECT_EQ(server.urls.size(), addresses);
    EXPECT_TRUE(LoginFrame::Instance()->tips().ends_with("(4)"));
    EXPECT_NE(server.urls[0].find("m_guest=a+device&m_key="), std::string::npos) << server.urls[0];
}

TEST_F(LoginTest, ok_in_the_alert_logs_in_when_the_account_server_is_back) {
    server.failing[GuestLogin] = ServerError;
    login();
    ASSERT_TRUE(until([&] { return alert() == AlertNoConnection; }));
    server.failing.clear();
    pressOk();
    EXPECT_TRUE(inCity());
    EXPECT_EQ(player->GetUserId(), sample::Tilda);
    EXPECT_EQ(server.count(Requests::LogIn), 1);  // no login is sent without an account
}

TEST_F(LoginTest, starting_as_a_new_guest_leads_to_another_town_and_back) {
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
