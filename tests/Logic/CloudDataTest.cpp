// Backups of the player's files with a web service: how they are packed, sent and restored.
#include <httplib.h>

#include <thread>

#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Packing.h"
#include "Classes/Platform/device/CurlClient.h"
#include "Classes/UI/CloudData/CloudDataFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/files/Files.h"
#include "tests/support/GameTest.h"

namespace {

TEST(Packing, a_small_file_cant_fill_the_memory) {
    const std::string piece = Packing::pack(std::string(80'000, 0));
    std::string bomb;
    while (bomb.size() < 2 * piece.size() * engine::MostUnpacked / 80'000) bomb += piece;
    EXPECT_EQ(Packing::unpack(bomb), std::nullopt);
}

TEST(Packing, data_is_unpacked_completely_or_not_at_all) {
    std::string noise;
    for (int i = 0; i < 200'000; ++i) noise += char(rand());
    for (size_t size : {0, 1, 81'920, 81'921, 200'000}) {
        SCOPED_TRACE(size);
        const std::string bytes = noise.substr(0, size), packed = Packing::pack(bytes);
        EXPECT_EQ(Packing::unpack(packed), bytes);
        EXPECT_TRUE(packed.empty() || !Packing::unpack(packed.substr(0, packed.size() - 1)));
    }
    auto length = [](uint32_t n) { return std::string(reinterpret_cast<const char*>(&n), 4); };
    EXPECT_EQ(Packing::unpack(length(0xffffffff) + "x"), std::nullopt);
    EXPECT_EQ(Packing::unpack(length(102'401) + std::string(102'401, 'x')), std::nullopt);
    EXPECT_EQ(Packing::unpack("xy"), std::nullopt);
}

const BuildingLayout layout = {{5, {.key = 5, .building = 1001, .x = 20, .y = 30}}};

// A web service that stores one file.
struct CloudDataTest : GameTest {
    httplib::Server service;
    std::thread thread;
    std::string kept, product, answer = R"({"errcode": 0})";
    CloudDataManager& cloud = *CloudDataManager::Instance();
    UserLocalData& data = *UserLocalData::Instance();

    CloudDataTest() {
        service.Post("/push", [this](const httplib::Request& request, httplib::Response& reply) {
            kept = request.get_file_value("video").content;
            product = request.get_file_value("g_id").content;
            reply.set_content(answer, "application/json");
        });
        service.Get("/pull", [this](const httplib::Request& request, httplib::Response& reply) {
            constexpr size_t nameLength = 35;  // 32 digits and ".gz"
            if (request.get_param_value("video").size() == nameLength)
                reply.set_content(kept, "application/gzip");
        });
        service.set_keep_alive_max_count(1);
        const std::string address =
            "http://127.0.0.1:" + std::to_string(service.bind_to_any_port("127.0.0.1"));
        thread = std::thread([this] { service.listen_after_bind(); });
        clientConfig().cloudPush = address + "/push";
        clientConfig().cloudPull = address + "/pull";
        signIn(1001);
        LocalFileManager::Instance()->Load(LocalHomeLayout);
    }
    ~CloudDataTest() override {
        CloudDataFrame::Instance()->Close();
        service.stop();
        thread.join();
    }
    void signIn(int64_t user) {
        player->SetUserId(user);
        data.ClearData();
    }
    bool finished() {
        return until([this] { return cloud.GetCurState() == CloudIdle; });
    }
};

TEST_F(CloudDataTest, layouts_can_be_restored_on_another_device) {
    EXPECT_FALSE(cloud.RequestUpload());  // there are no layouts yet
    data.UpdateLayout(LocalHomeLayout, 0, layout);
    data.FlushData(LocalHomeLayout);
    EXPECT_TRUE(cloud.RequestUpload());
    EXPECT_FALSE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    EXPECT_EQ(product, "7");
    EXPECT_TRUE(std::filesystem::is_empty(folder / "CloudData"));

    // Another device.
    std::filesystem::remove(folder / "homelayout.tmp");
    signIn(1001);
    EXPECT_EQ(data.GetLayoutNum(LocalHomeLayout), 0u);
    int restored = 0;
    const auto editor = std::exchange(cloud.restored, [&] { ++restored; });
    EXPECT_TRUE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    EXPECT_EQ(restored, 1);
    signIn(1001);
    ASSERT_EQ(data.GetLayoutNum(LocalHomeLayout), 1u);
    EXPECT_EQ(*data.GetLayout(LocalHomeLayout, 0), layout);

    // A damaged file, or one of another player, changes nothing.
    const std::string good = kept;
    kept.resize(kept.size() / 2);
    EXPECT_TRUE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    kept = good;
    signIn(1002);
    EXPECT_TRUE(cloud.RequestDownload());
    EXPECT_TRUE(finished());
    EXPECT_EQ(restored, 1);
    EXPECT_EQ(data.GetLayoutNum(LocalHomeLayout), 0u);
    cloud.restored = editor;
}

TEST_F(CloudDataTest, an_upload_does_not_count_for_a_player_who_logs_in_meanwhile) {
    data.UpdateLayout(LocalHomeLayout, 0, layout);
    data.FlushData(LocalHomeLayout);
    enterMainCity();
    signIn(1001);
    const int before = server.count(Requests::TellOfBackup);
    ASSERT_TRUE(cloud.RequestUpload());
    signIn(1002);
    EXPECT_TRUE(finished());
    frame(30);
    EXPECT_EQ(server.count(Requests::TellOfBackup), before);
}

TEST_F(CloudDataTest, a_download_is_offered_only_if_there_is_a_backup) {
    CloudDataFrame& window = *CloudDataFrame::Instance();
    auto enabled = [&](const char* name) { return control<D_Canvas>(&window, name)->IsTouchEnable(); };
    EXPECT_FALSE(window.CheckShow());
    static_cast<BaseFrame&>(window).Show();
    EXPECT_TRUE(enabled("UploadCanvs"));
    EXPECT_FALSE(enabled("DownloadCanvs"));
    window.Close();

    receive(MSG_RESP_BUILDINGBACKTIME{.date = 20240105, .time = 3660});
    EXPECT_TRUE(window.CheckShow());
    static_cast<BaseFrame&>(window).Show();
    EXPECT_FALSE(enabled("UploadCanvs"));
    EXPECT_TRUE(enabled("DownloadCanvs"));
    tap(&window, "DownloadCanvs");
    EXPECT_EQ(cloud.GetCurState(), CloudDownloading);
    EXPECT_TRUE(finished());
}

TEST_F(CloudDataTest, web_requests_are_answered_in_their_order) {
    CurlClient& client = *CurlClient::getInstance();
    std::vector<std::pair<std::string, int>> answers;
    auto done = [&](const CurlResponse& r) {
        answers.emplace_back(r.request.tag, r.succeeded ? r.code : -r.code);
    };
    CurlRequest request;
    request.type = CurlRequest::Get;
    request.url = clientConfig().cloudPull + "/nowhere";
    request.tag = "missing";
    client.send(request, done);
    request.type = CurlRequest::None;
    request.tag = "nothing";
    client.send(request, done);
    EXPECT_TRUE(answers.empty());
    EXPECT_TRUE(until([&] { return answers.size() == 2; }));
    EXPECT_EQ(answers, (std::vector<std::pair<std::string, int>>{{"missing", -404}, {"nothing", -1}}));
}

}  // namespace
