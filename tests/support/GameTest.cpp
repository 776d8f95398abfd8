#include "tests/support/GameTest.h"

#include <unistd.h>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Auth/VekUms.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "server/Pages.h"
#include "tests/support/Assets.h"

std::optional<engine::JavaValue> GameTest::Device::call(const char*, const char* method, const char*,
                                                        const std::vector<engine::JavaValue>&) {
    if (!strcmp(method, "getMacAddressEx")) return name;
    if (!strcmp(method, "GetGameVersion")) return version;
    return {};
}

GameTest::GameTest() : folder(std::filesystem::temp_directory_path() / "game") {
    std::filesystem::create_directories(folder);
    engine::hostFolders(shippedAssets(), folder.string());
    // Each language has a configuration of its own, and all of them have to name the sample server.
    const std::string leads = (folder / "servers").string();
    server.writeConfiguration(shippedAssets(), leads);
    engine::addSearchPath(leads, true);
    engine::setJavaHost(&device);
    constexpr uint32_t usualProduct = 7;
    g_GameID = usualProduct;
    VekUms::Instance().addresses = {serverAddress};
    configure({serverAddress});
    // Sends the news of the server's first fair during the whole test, since later news would open a window.
    server.documents["/events"] = sample::pageAt(server.world, "/events");
    UIEffectPlayer::missing = [](int effect) { ADD_FAILURE() << "no effect " << effect; };
    Messages::unknown = [](uint16_t id) { ADD_FAILURE() << "nobody takes message " << id; };
    engine::Director::scene()->addChild(Stage::Instance());
}

GameTest::~GameTest() {
    // Messages and downloads that are still on their way must not reach the next test.
    frame(50);
    for (int i = 0; i < 1'000 && engine::isFetching(); ++i) frame();
    Stage::Instance()->remove(false);
    NetMessage::Instance()->CloseConnect();
    player->SetLogined(false);
    player->SetUserId(0);
    AuthManager::Instance()->Forget();
    game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    AnnounceFrame::Instance()->Close();
    UIEffectPlayer::missing = {};
    Messages::unknown = m_unknownBefore;
    engine::setJavaHost(nullptr);
    sample::longestWait = m_longestWaitBefore;
    std::filesystem::remove_all(folder);
}

void GameTest::configure(const std::vector<std::string>& services) {
    clientConfig().serverConfigs.clear();
    for (const std::string& service : services)
        clientConfig().serverConfigs.push_back(service + "/server.cfg");
    clientConfig().events = serverAddress + "/events";
    clientConfig().eventsEx = serverAddress + "/events-ex";
}

void GameTest::frame(int count) {
    for (int i = 0; i < count; ++i) {
        if (beforeFrame) beforeFrame();
        frames();
        server.step();
        usleep(100);  // the HTTP client has a thread of its own
    }
}

testing::AssertionResult GameTest::timedOut() const {
    constexpr size_t most = 5;
    std::vector<uint16_t> requests;  // the latest first, without the many keep-alive messages
    for (size_t i = server.requests.size(); i-- > 0 && requests.size() < most;)
        if (server.requests[i].id != Requests::KeepAlive) requests.push_back(server.requests[i].id);
    return testing::AssertionFailure()
           << "in state \"" << gameState(game->GetState()).name << "\", alert " << alert() << ", connection "
           << g_GameSrvConnetState << ", latest requests " << testing::PrintToString(requests);
}

void GameTest::login() {
    if (!game->IsInited()) {
        GameLogic::FilesReady();
        frame(8);  // reads the shipped configuration
        configure({serverAddress});
        GameLogic::HUBK_Inited();
        return frame();
    }
    // The login screen asks for the account when it opens.
    if (Screens::isShown("LoginFrame"))
        game->RequestVekIDByGuest();
    else
        game->SetGameState(StateLogin);
}

void GameTest::enterMainCity() {
    // The town sends this request when it opens. An earlier login of the same test may have sent it, too.
    constexpr uint16_t sentByTown = Requests::AskForFriendStatus;
    const int before = server.count(sentByTown);
    login();
    ASSERT_TRUE(until([this, before] {
        if (game->GetState() == StateMainCity && server.count(sentByTown) > before) return true;
        usleep(1'000);  // on a busy machine the accounts' answers take their time
        return false;
    }));
    // After the login the windows of the daily reward and of the fair would open. Tests begin without them.
    if (const auto* festival = playerFestivals->GetFestivalInfoOpen()) {
        UserLocalData::Instance()->SetFestivalVersion(int32_t(festival->guideText));
        UserLocalData::Instance()->FlushData(LocalFestival);
    }
    signIn->takeAutoOpen();
    Screens::close("CashRewardFrame", false);
}

void GameTest::tap(engine::Point at) {
    down(at);
    frame();
    up(at);
    frame();
}

void GameTest::doubleTap(BaseFrame* screen, const std::string& path) {
    const D_Control* control = RemoteControl::find(screen->layout()->GetRoot(), path);
    ASSERT_TRUE(control) << path;
    doubleTap(control);
}

void GameTest::tapQuickly(const D_Control* control, int taps, int between) {
    frame(10);  // until windows that open have stopped moving
    const engine::Point at = middleOf(control);
    for (; taps > 0; --taps) {
        down(at);
        frame();
        up(at);
        frame(between);
    }
}

void GameTest::tapAhead(const D_Control* control, const D_Control* next, int between,
                        const D_Control* underOtherThumb) {
    const engine::Point places[] = {middleOf(control),
                                    underOtherThumb ? middleOf(underOtherThumb) : engine::Point{}};
    constexpr int hurriedTaps = 6, mostTaps = 100;
    for (int tooLate = 0, taps = 0; tooLate < hurriedTaps && taps < mostTaps; ++taps) {
        const int thumb = underOtherThumb ? taps % 2 : 0;
        down(places[thumb], thumb);
        frame(2);
        up(places[thumb], thumb);
        frame(between);
        if (next->IsVisibleEx() && next->IsTouchEnable()) ++tooLate;
    }
}

void GameTest::leaveWithoutResult(BaseFrame* battle) {
    const char* end = "CanvasCenter.BtnEndBattle";
    server.answer(Requests::FinishBattle, [](const auto&) {});
    tap(battle, end);  // ends the battle; later taps leave it, once the game no longer waits for the result
    ASSERT_TRUE(until([=, this] {
        tap(battle, end);
        return game->GetState() == StateMainCity;
    }));
}

int GameTest::alert() { return AlertFrame::Instance()->IsShow() ? AlertFrame::Instance()->kind() : 0; }
void GameTest::pressOk() { tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas"); }
void GameTest::payNow() {
    seconds(1);
    tap(PayAlertFrame::Instance(), "CanvasMain.SubMitCanvas");
}
