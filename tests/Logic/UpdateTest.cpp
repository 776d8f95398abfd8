// Updates of the game's files: how a package is downloaded, unpacked and used.
#include <httplib.h>
#include <zip.h>

#include <thread>

#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Update/AssetsManagerEx.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/UI/Update/UpdateFrame.h"
#include "Classes/UI/Update/VersionFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/files/Files.h"
#include "engine/files/UserDefaults.h"
#include "engine/render/Image.h"
#include "engine/render/Texture.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"

namespace {

using Entries = std::vector<std::pair<std::string, std::string>>;

std::string zipped(const std::string& file, const Entries& entries) {
    zipFile zip = zipOpen64(file.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, bytes] : entries) {
        zipOpenNewFileInZip(zip, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, 0, 0);
        zipWriteInFileInZip(zip, bytes.data(), unsigned(bytes.size()));
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);
    return engine::readFile(file).value_or("");
}

// A web server with a single file, which can end a download early.
struct UpdateTest : GameTest, AssetsManagerExDelegateProtocol {
    httplib::Server service;
    std::thread thread;
    std::string root = folder.string() + "/res/", package;
    size_t breaksOffAt = ~size_t(0);
    int status = 200;
    std::vector<std::string> ranges;
    std::string address;

    std::vector<int> percents;
    static constexpr int Running = -1, Installed = 100;
    int ended = Running;  // then `Installed`, or an `ErrorCode`

    UpdateTest() {
        textTables()._initLang();
        textTables().LoadTextInfo();
        engine::makeFolder(root);
        for (const char* key :
             {"qz-current-version-code", "qz-downloaded-version-code", "qz-downloaded-source"})
            engine::UserDefaults::set(key, "");
        service.Get("/.*\\.zip", [this](const httplib::Request& request, httplib::Response& answer) {
            ranges.push_back(request.get_header_value("Range"));
            if (status != 200) {
                if (status == 302) answer.set_header("Location", request.path);
                answer.status = status;
                answer.set_content(std::string(9'000, '?'), "text/plain");  // longer than any part
                return;
            }
            answer.set_content_provider(package.size(), "application/zip",
                                        [this](size_t from, size_t length, httplib::DataSink& sink) {
                                            const size_t end = std::min(from + length, breaksOffAt);
                                            if (end > from) sink.write(package.data() + from, end - from);
                                            return end == from + length;
                                        });
        });
        address =
            "http://127.0.0.1:" + std::to_string(service.bind_to_any_port("127.0.0.1")) + "/a/b/files.zip";
        service.set_keep_alive_max_count(1);
        thread = std::thread([this] { service.listen_after_bind(); });
    }
    ~UpdateTest() override {
        service.stop();
        thread.join();
    }

    void onError(ErrorCode code) override { ended = code; }
    void onSuccess() override { ended = Installed; }
    void onProgress(int percent) override { percents.push_back(percent); }

    int install(const std::string& version) {
        auto manager = engine::Ptr<AssetsManagerEx>::adopt(new AssetsManagerEx(root, this));
        manager->setPackage(address, version);
        ended = Running;
        percents.clear();
        ranges.clear();
        manager->update();
        manager->update();  // ignored: the download runs already
        until([this] { return ended != Running; });
        return ended;
    }
    std::string installed(const std::string& name) { return engine::readFile(root + name).value_or(""); }
    size_t partSize() { return installed("qz-res-package.zip").size(); }
};

TEST_F(UpdateTest, an_installed_package_replaces_old_files_and_stores_its_version) {
    package =
        zipped(root + "made.zip", {{"ui/", ""}, {"ui/a.txt", "new"}, {"b.txt", std::string(100'000, 'b')}});
    engine::makeFolder(root + "ui");
    engine::writeFile(root + "ui/a.txt", "old");
    EXPECT_EQ(install("1.2.0"), Installed);
    EXPECT_EQ(installed("ui/a.txt"), "new");
    EXPECT_EQ(installed("b.txt").size(), 100'000u);
    EXPECT_EQ(AssetsManagerEx::getVersion(), "1.2.0");
    EXPECT_EQ(partSize(), 0u);
    EXPECT_EQ(percents.back(), 100);
}

TEST_F(UpdateTest, a_download_goes_on_where_it_broke_off_but_only_with_the_same_package) {
    std::string noise(1'000'000, 0);
    for (char& c : noise) c = char(rand());
    package = zipped(root + "made.zip", {{"noise", noise}});
    breaksOffAt = package.size() * 4 / 10;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), breaksOffAt);
    breaksOffAt = ~size_t(0);
    EXPECT_EQ(install("1.2.0"), Installed);
    EXPECT_EQ(ranges, (std::vector<std::string>{"bytes=" + std::to_string(package.size() * 4 / 10) + "-"}));
    EXPECT_GE(percents.front(), 39);
    EXPECT_EQ(installed("noise"), noise);

    breaksOffAt = package.size() / 2;
    EXPECT_EQ(install("1.3.0"), Network);
    breaksOffAt = ~size_t(0);
    EXPECT_EQ(install("1.4.0"), Installed);
    EXPECT_EQ(ranges, (std::vector<std::string>{""}));
}

TEST_F(UpdateTest, error_pages_are_no_part_of_a_package) {
    package = zipped(root + "made.zip", {{"a", std::string(5'000, 'a')}, {"b", "b"}});
    status = 404;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), 0u);
    status = 200;
    breaksOffAt = 2'000;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), 2'000u);
    status = 503;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), 2'000u);
    status = 416;  // the download can't continue from there
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(ranges.size(), 2u);
}

TEST_F(UpdateTest, an_address_that_leads_in_a_circle_is_given_up) {
    status = 302;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(ranges.size(), 11u);
    EXPECT_TRUE(percents.empty());
}

TEST_F(UpdateTest, damaged_and_malicious_packages_change_nothing) {
    engine::writeFile(root + "a", "old");
    std::string damaged = zipped(root + "made.zip", {{"a", std::string(500, 'a')}});
    damaged[damaged.find("aaaa") + 3] = 'x';
    for (const std::string& bytes :
         {damaged, zipped(root + "made.zip", {{"../outside", "x"}}),
          zipped(root + "made.zip", {{"/tmp/outside", "x"}}),
          zipped(root + "made.zip", {{"later/file", "x"}, {"later/", ""}}), std::string("no zip at all")}) {
        package = bytes;
        EXPECT_EQ(install("1.2.0"), Uncompress);
        EXPECT_EQ(installed("a"), "old");
        EXPECT_EQ(AssetsManagerEx::getVersion(), "");
    }
    EXPECT_FALSE(std::filesystem::exists(folder / "outside"));
}

TEST_F(UpdateTest, an_installed_package_is_in_use_at_once_and_after_a_restart) {
    enterMainCity();
    UpdateFrame::Init();
    const std::string table = "qz_data/Tips.xml", texts = "qz_data/text_en.xml";
    auto inUse = [&] {
        auto tips = Tinyxml_loader::LoadTiXmlCodument(table);
        return std::pair{Row(tips).child().i32("TxtID"),
                         engine::TextureCache::load("ui/res/logo.png")->getWidth()};
    };
    EXPECT_EQ(inUse(), std::pair(10'900'001, 520));

    // The package has a smaller picture, another text, and new keys for both tables.
    constexpr char key = 0x33;
    auto scrambled = [](std::string text) {
        for (char& c : text) c = char(c ^ key);
        return text;
    };
    std::string keys = engine::readFile("qz_data/sb.data").value();
    for (const std::string& file : {table, texts}) keys += char(file.size()) + scrambled(file) + key;
    const auto length = uint32_t(keys.size() - 4);
    keys.replace(0, 4, reinterpret_cast<const char*>(&length), 4);
    const std::string picture = (folder / "small.png").string();
    engine::Image::create(8, 8, 3)->savePng(picture);
    package = zipped(root + "made.zip", {{"qz_data/", ""},
                                         {"qz_data/sb.data", keys},
                                         {table, scrambled("<Tips><Tip TxtID='10900003'/></Tips>")},
                                         {texts, scrambled("<T><G><t Id='9999' Txt='News'/></G></T>")},
                                         {"ui/", ""},
                                         {"ui/res/", ""},
                                         {"ui/res/logo.png", engine::readFile(picture).value()}});
    UpdateFrame::Instance()->InitPackageUrl(address, "1.2.0");
    game->SetGameState(StateUpdate);
    EXPECT_TRUE(UpdateFrame::Instance()->IsShow());
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_FALSE(UpdateFrame::Instance()->IsShow());
    EXPECT_EQ(inUse(), std::pair(10'900'003, 8));
    EXPECT_EQ(GetTextInfo(9999), "News");

    engine::hostFolders(shippedAssets(), folder.string());
    Tinyxml_loader::Forget();
    UpdateFrame::Init();
    EXPECT_EQ(inUse(), std::pair(10'900'003, 8));
}

TEST_F(UpdateTest, a_game_server_may_replace_single_files) {
    auto offer = [&](const std::string& from) {
        MSG_RESP_VERSION_VALID m{.result = MSG_RESP_VERSION_VALID::UpdateIsOffered};
        setText(m.address, from);
        receive(m);
    };
    VersionManager& manager = *VersionManager::Instance();
    auto tip = [] { return VersionFrame::Instance()->layout()->GetControl("TipCanvs"); };

    for (const char* wicked : {"http://127.0.0.1/user.tp", "http://127.0.0.1/..", "http://127.0.0.1/.zip"}) {
        offer(wicked);
        EXPECT_EQ(manager.GetState(), VersionManager::Refused) << wicked;
    }

    package = zipped(
        root + "made.zip",
        {{"info.xml",
          R"(<List><F File="Hero.xml"/><F/><F File="../user.tp"/><F File="a\..\user.tp"/><F File="sub/x.xml"/></List>)"},
         {"Hero.xml", "<new/>"},
         {"../user.tp", "mine"},
         {R"(a\..\user.tp)", "mine"},
         {"sub/x.xml", "x"}});
    offer(address);
    ASSERT_EQ(manager.GetState(), VersionManager::Offered);
    EXPECT_TRUE(tip()->isVisible());
    tap(VersionFrame::Instance(), "TipCanvs");
    ASSERT_TRUE(until([&] { return manager.GetState() == VersionManager::Copying; }));
    std::vector<std::string> texts;
    for (size_t i = 0; i <= manager.listed(); ++i) {
        auto* label = VersionFrame::Instance()->layout()->GetControl("UpdateCanvs.TipLabel");
        texts.push_back(dynamic_cast<D_Label*>(label)->GetText());
        EXPECT_EQ(manager.UpdateFile(), i == manager.listed());
    }
    EXPECT_EQ(texts, (std::vector<std::string>{"Update...0/4", "Update...1/4", "Update...2/4", "Update...3/4",
                                               "Update...4/4"}));
    EXPECT_EQ(manager.GetState(), VersionManager::Done);
    EXPECT_FALSE(VersionFrame::Instance()->IsShow());
    EXPECT_EQ(engine::readFile(folder.string() + "/tmp/Hero.xml"), "<new/>");
    EXPECT_EQ(engine::readFile(folder.string() + "/tmp/sub/x.xml"), "x");
    EXPECT_NE(engine::readFile(folder.string() + "/user.tp"), "mine");  // the game may have written its own
    EXPECT_FALSE(std::filesystem::exists(folder / R"(tmp/a\..\user.tp)"));
    EXPECT_FALSE(std::filesystem::exists(folder / "files.zip"));

    status = 404;
    offer(address);
    manager.RequestDownload();
    EXPECT_TRUE(until([&] { return manager.GetState() == VersionManager::Failed; }));
    VersionFrame::Instance()->Close();
}

}  // namespace
