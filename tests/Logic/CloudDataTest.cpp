// Backups of the player's files with a web service: how they are packed, sent and restored.
#include <httplib.h>

#include <thread>

#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Packing.h"
#include "Classes/Platform/device/CurlClient.h"
#include "Classes/UI/CloudData/CloudDataFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/files/Files.h"
#include "tests/support/GameTest.h"
#include "tests/support/WebServer.h"

namespace {

// As in Packing.cpp: the data are packed in pieces of `PieceSize` bytes, and `LongestPiece` is the most that
// a piece may have, packed or not.
constexpr size_t PieceSize = 81'920, LongestPiece = 102'400;

TEST(Packing, a_small_file_cant_fill_the_memory) {
    const std::string piece = Packing::pack(std::string(PieceSize, 0));
    std::string bomb;
    for (size_t unpacked = 0; unpacked < 2 * engine::MostUnpacked; unpacked += PieceSize) bomb += piece;
    EXPECT_EQ(Packing::unpack(bomb), std::nullopt);
}

TEST(Packing, data_is_unpacked_completely_or_not_at_all) {
    std::string noise;
    for (size_t i = 0; i < 3 * PieceSize; ++i) noise += char(rand());
    for (size_t size : {size_t(0), size_t(1), PieceSize, PieceSize + 1, noise.size()}) {
        SCOPED_TRACE(size);
        const std::string bytes = noise.substr(0, size), packed = Packing::pack(bytes);
        EXPECT_EQ(Packing::unpack(packed), bytes);
        EXPECT_TRUE(packed.empty() || !Packing::unpack(packed.substr(0, packed.size() - 1)));
    }
    // A piece begins with its length.
    const auto length = [](uint32_t n) { return std::string(reinterpret_cast<const char*>(&n), sizeof n); };
    EXPECT_EQ(Packing::unpack(length(UINT32_MAX) + "x"), std::nullopt);
    EXPECT_EQ(Packing::unpack(length(LongestPiece + 1) + std::string(LongestPiece + 1, 'x')), std::nullopt);
    EXPECT_EQ(Packing::unpack("xy"), std::nullopt) << "too short for a length";
}

const BuildingLayout layout = {{5, {.key = 5, .building = 1001, .x = 20, .y = 30}}};

struct CloudDataTest : GameTest {
    // A web service that stores one file.
    httplib::Server service;
    std::thread thread;
    std::string kept;     // the file that the service stores
    std::string product;  // the edition of the game that has sent the file

    CloudDataManager& cloud = *CloudDataManager::Instance();
    UserLocalData& data = *UserLocalData::Instance();
    int restored = 0;  // how often the layout editor was told to show restored layouts
    const std::function<void()> tellEditor = cloud.restored;

    CloudDataTest() {
        service.Post("/push", [this](const httplib::Request& request, httplib::Response& reply) {
            kept = request.get_file_value("video").content;
            product = request.get_file_value("g_id").content;
            reply.set_content(R"({"errcode": 0})", "application/json");
        });
        service.Get("/pull", [this](const httplib::Request& request, httplib::Response& reply) {
            constexpr size_t nameLength = 35;  // 32 digits and ".gz"
            if (request.get_param_value("video").size() == nameLength)
                reply.set_content(kept, "application/gzip");
        });
        service.set_keep_alive_max_count(1);
        const std::string address =
            "http://127.0.0.1:" + std::to_string(service.bind_to_any_port("127.0.0.1"));
        thread = serve(service);
        clientConfig().cloudPush = address + "/push";
        clientConfig().cloudPull = address + "/pull";
        cloud.restored = [this] { ++restored; };
        signIn(sample::Tilda);
        LocalFileManager::Instance()->Load(LocalHomeLayout);
    }
    ~CloudDataTest() override {
        cloud.restored = tellEditor;
        CloudDataFrame::Instance()->Close();
        service.stop();
        thread.join();
    }
    void signIn(int64_t user) {
        player->SetUserId(user);
        data.ClearData();
    }
    void saveLayout() {
        data.UpdateLayout(LocalHomeLayout, 0, layout);
        data.FlushData(LocalHomeLayout);
    }
    size_t layouts() { return data.GetLayoutNum(LocalHomeLayout); }
    bool finished() {
        return until([this] { return cloud.GetCurState() == CloudIdle; });
    }
};

TEST_F(CloudDataTest, layouts_can_be_restored_on_another_device) {
    EXPECT_FALSE(cloud.RequestUpload()) << "there are no layouts yet";
    saveLayout();
    EXPECT_TRUE(cloud.RequestUpload());
    EXPECT_FALSE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    EXPECT_EQ(product, std::to_string(g_GameID));
    EXPECT_TRUE(std::filesystem::is_empty(folder / "CloudData"));

    // Another device.
    std::filesystem::remove(folder / "homelayout.tmp");
    signIn(sample::Tilda);
    EXPECT_EQ(layouts(), 0u);
    EXPECT_TRUE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    EXPECT_EQ(restored, 1);
    signIn(sample::Tilda);
    ASSERT_EQ(layouts(), 1u);
    EXPECT_EQ(*data.GetLayout(LocalHomeLayout, 0), layout);
}

TEST_F(CloudDataTest, a_damaged_file_or_one_of_another_player_changes_nothing) {
    saveLayout();
    EXPECT_TRUE(cloud.RequestUpload());
    EXPECT_TRUE(finished());

    const std::string whole = kept;
    kept.resize(whole.size() / 2);
    EXPECT_TRUE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    kept = whole;
    signIn(sample::Pim);
    EXPECT_TRUE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    EXPECT_EQ(restored, 0);
    EXPECT_EQ(layouts(), 0u);
}

TEST_F(CloudDataTest, an_upload_does_not_count_for_a_player_who_logs_in_meanwhile) {
    saveLayout();
    enterMainCity();
    signIn(sample::Tilda);
    const int before = server.count(Requests::TellOfBackup);
    ASSERT_TRUE(cloud.RequestUpload());
    signIn(sample::Pim);
    EXPECT_TRUE(finished());
    frame(30);  // long enough for a request to arrive
    EXPECT_EQ(server.count(Requests::TellOfBackup), before);
}

TEST_F(CloudDataTest, a_download_is_offered_only_if_there_is_a_backup) {
    CloudDataFrame* window = CloudDataFrame::Instance();
    const auto isEnabled = [=](const char* button) {
        return control<D_Canvas>(window, button)->IsTouchEnable();
    };
    EXPECT_FALSE(window->CheckShow());
    window->Show();
    EXPECT_TRUE(isEnabled("UploadCanvs"));
    EXPECT_FALSE(isEnabled("DownloadCanvs"));
    window->Close();

    receive(MSG_RESP_BUILDINGBACKTIME{.date = 20240105, .time = 3660});
    EXPECT_TRUE(window->CheckShow());
    window->Show();
    EXPECT_FALSE(isEnabled("UploadCanvs"));
    EXPECT_TRUE(isEnabled("DownloadCanvs"));
    tap(window, "DownloadCanvs");
    EXPECT_EQ(cloud.GetCurState(), CloudDownloading);
    EXPECT_TRUE(finished());
}

TEST_F(CloudDataTest, web_requests_are_answered_in_their_order) {
    CurlClient& client = *CurlClient::getInstance();
    std::vector<CurlResponse> answers;
    const auto done = [&](const CurlResponse& answer) { answers.push_back(answer); };
    CurlRequest request;
    request.type = CurlRequest::Get;
    request.url = clientConfig().cloudPull + "/nowhere";
    request.tag = "missing";
    client.send(request, done);
    request.type = CurlRequest::None;
    request.tag = "nothing";
    client.send(request, done);
    EXPECT_TRUE(answers.empty());
    ASSERT_TRUE(until([&] { return answers.size() == 2; }));
    EXPECT_EQ(answers[0].request.tag, "missing");
    EXPECT_FALSE(answers[0].succeeded);
    EXPECT_EQ(answers[0].code, 404);
    EXPECT_EQ(answers[1].request.tag, "nothing");
    EXPECT_TRUE(answers[1].succeeded);
    EXPECT_EQ(answers[1].code, -1) << "nothing was sent";
}

}  // namespace
