// The whole road from the first frame to the main city, against the sample servers.
#include <unistd.h>

#include <filesystem>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/Features.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "engine/base/MainThread.h"
#include "engine/files/Files.h"
#include "engine/java/Java.h"
#include "server/SampleServer.h"

namespace {

struct Device : engine::JavaHost {
    std::optional<engine::JavaValue> call(const char*, const char* method, const char*,
                                          const std::vector<engine::JavaValue>&) override {
        if (!strcmp(method, "getMacAddressEx")) return "a device";
        if (!strcmp(method, "GetGameVersion")) return version;
        return {};
    }
    std::string version = "1.2.0";
};

struct RoadTest : testing::Test {
    Device device;
    SampleServer server;
    GameLogic* game = GameLogic::Instance();
    Player* player = GetMainPlayer();
    std::vector<int> states;

    RoadTest() {
        static bool installed = (InstallFeatures(), true);
        EXPECT_TRUE(installed);
        engine::setJavaHost(&device);
        folder = std::filesystem::temp_directory_path() / ("road" + std::to_string(getpid()));
        std::filesystem::create_directories(folder);
        engine::hostFolders(folder.string() + "/", folder.string() + "/");
        configure({server.httpAddress()});
    }
    ~RoadTest() override {
        NetMessage::Instance()->CloseConnect();
        player->SetUserId(0);
        AuthManager::Instance()->Forget();
        game->SetConSrvStep(ConnectNone, true);
        AlertFrame::Instance()->Close();
        AnnounceFrame::Instance()->Close();
        std::filesystem::remove_all(folder);
        engine::setJavaHost(nullptr);
    }

    void configure(std::vector<std::string> services) {
        clientConfig().serverConfigs.clear();
        for (const std::string& service : services) clientConfig().serverConfigs.push_back(service + "/server.cfg");
    }

    void frame() {
        engine::runMainThreadTasks();
        NetMessage::Instance()->ProcessConnect();
        NetMessage::Instance()->NetMessageProcess(3);
        if (game->GetState() == StateLoading) game->LoadGame();
        if (states.empty() || states.back() != game->GetState()) states.push_back(game->GetState());
        server.step();
    }

    // Frames until it holds; real time passes only in the HTTP client's thread.
    bool until(auto condition) {
        for (int i = 0; i < 20'000; ++i) {
            if (condition()) return true;
            frame();
            usleep(100);
        }
        return false;
    }
    bool inCity() {
        return until([this] { return game->GetState() == StateMainCity; });
    }

    std::filesystem::path folder;
};

TEST_F(RoadTest, the_client_walks_from_its_start_to_the_main_city) {
    game->SetGameState(StateLogin);
    ASSERT_TRUE(inCity());
    until([this] { return server.count(1016) > 0; });
    EXPECT_EQ(states, (std::vector<int>{StateLogin, StateLoading, StateMainCity}));

    std::map<uint16_t, size_t> sizes;
    std::vector<uint16_t> order;
    for (const auto& request : server.requests) {
        if (sizes.emplace(request.id, request.bytes.size()).second) order.push_back(request.id);
        EXPECT_EQ(server.count(request.id), 1) << request.id;
    }
    EXPECT_EQ(order, (std::vector<uint16_t>{502, 503, 1005, 1016}));
    EXPECT_EQ(sizes, (std::map<uint16_t, size_t>{{502, 480}, {503, 1024}, {1005, 24}, {1016, 8}}));

    EXPECT_EQ(player->GetName(), "Tilda");
    EXPECT_EQ(player->GetMoney(), 180'000);
    EXPECT_EQ(player->GetCredit(), 2'500);
    EXPECT_EQ(player->GetLevel(), 24);
    EXPECT_EQ(player->GetBattlePower(), 24'600u);
}

}  // namespace
