#include "tests/support/GameTest.h"

#include "Classes/Auth/AuthManager.h"
#include "Classes/Auth/VekUms.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/Stage.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "tests/support/Assets.h"

std::optional<engine::JavaValue> GameTest::Device::call(const char*, const char* method, const char*,
                                                        const std::vector<engine::JavaValue>&) {
    if (!strcmp(method, "getMacAddressEx")) return "a device";
    if (!strcmp(method, "GetGameVersion")) return version;
    return {};
}

GameTest::GameTest() : folder(std::filesystem::temp_directory_path() / ("game" + std::to_string(getpid()))) {
    std::filesystem::create_directories(folder);
    engine::hostFolders(shippedAssets(), folder.string());
    engine::setJavaHost(&device);
    g_GameID = 7;
    VekUms::Instance().addresses = {server.httpAddress()};
    configure({server.httpAddress()});
    engine::Director::scene()->addChild(Stage::Instance());
}

GameTest::~GameTest() {
    // Whatever is still on its way belongs to this test.
    frame(50);
    Stage::Instance()->remove(false);
    NetMessage::Instance()->CloseConnect();
    player->SetLogined(false);
    player->SetUserId(0);
    AuthManager::Instance()->Forget();
    game->SetConSrvStep(ConnectNone, true);
    AnnounceFrame::Instance()->Close();
    engine::setJavaHost(nullptr);
    std::filesystem::remove_all(folder);
}

void GameTest::configure(const std::vector<std::string>& services) {
    clientConfig().serverConfigs.clear();
    for (const std::string& service : services)
        clientConfig().serverConfigs.push_back(service + "/server.cfg");
}

void GameTest::frame(int count) {
    for (int i = 0; i < count; ++i) {
        frames();
        server.step();
        usleep(100);  // the HTTP client has a thread of its own
    }
}

void GameTest::login() {
    if (!game->IsInited()) {
        GameLogic::FilesReady();
        frame(8);  // reads the shipped configuration
        configure({server.httpAddress()});
        GameLogic::HUBK_Inited();
        return frame();
    }
    if (!game->SetGameState(StateLogin)) game->RequestVekIDByGuest();
}

void GameTest::enterMainCity() {
    login();
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity && server.count(1016) > 0; }));
    // The daily reward greets whoever comes home; tests begin in a quiet town.
    signIn->takeAutoOpen();
    Screens::close("CashRewardFrame", false);
}

int GameTest::alert() { return AlertFrame::Instance()->IsShow() ? AlertFrame::Instance()->kind() : 0; }
void GameTest::pressOk() { tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas"); }
