// Updates of the game's files: how a package is downloaded, unpacked and used.
#include <httplib.h>
#include <zip.h>

#include <cstring>
#include <filesystem>
#include <regex>
#include <thread>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Newest.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Update/AssetsManagerEx.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Packages.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/BestOfThree/Best3RacingFrame.h"
#include "Classes/UI/Login/LoadFrame.h"
#include "Classes/UI/Update/UpdateFrame.h"
#include "Classes/UI/Update/VersionFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/files/Files.h"
#include "engine/files/UserDefaults.h"
#include "engine/render/Image.h"
#include "engine/render/Texture.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"
#include "tests/support/WebServer.h"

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

// Status codes of a web server.
enum Status { Found = 200, Moved = 302, NotFound = 404, NoSuchPart = 416, Busy = 503 };

// Installs packages from a web server, which sends the same file under each address.
struct UpdateTest : GameTest, AssetsManagerExDelegateProtocol {
    std::string root = folder.string() + "/res/";  // where packages are unpacked

    httplib::Server service;
    std::thread thread;
    std::string address, package;  // address and content of the package
    static constexpr size_t Never = ~size_t(0);
    size_t breaksOffAt = Never;       // the byte at which the server ends a download
    Status status = Found;            // for any other status the server sends an error page
    std::vector<std::string> ranges;  // which part of the file each request has asked for; empty: all

    std::vector<int> percents;
    static constexpr int Running = -1, Installed = 100;
    int ended = Running;  // then `Installed`, or an `ErrorCode`

    UpdateTest() {
        textTables()._initLang();
        textTables().LoadTextInfo();
        engine::makeFolder(root);
        // Forgets what earlier tests have installed.
        for (const char* key :
             {"qz-current-version-code", "qz-downloaded-version-code", "qz-downloaded-source"})
            engine::UserDefaults::set(key, "");
        service.Get("/.*\\.zip", [this](const httplib::Request& request, httplib::Response& answer) {
            ranges.push_back(request.get_header_value("Range"));
            if (status != Found) {
                if (status == Moved) answer.set_header("Location", request.path);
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
        thread = serve(service);
    }
    ~UpdateTest() override {
        service.stop();
        thread.join();
        // The next tests need the shipped files again, and all tables.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        engine::hostFolders(shippedAssets(), folder.string());
        startAnew();
        for (int32_t step = 0; !StaticDB::Instance()->InitData(step);) {}
    }
    // Finds installed files, and reads all data again, as the game does when it starts.
    static void startAnew() {
        InitPackages();
        readDataAgain();
    }

    void onError(ErrorCode code) override { ended = code; }
    void onSuccess() override { ended = Installed; }
    void onProgress(int percent) override { percents.push_back(percent); }

    // Installs the package. Returns `Installed`, or an `ErrorCode`.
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
    // Returns how many bytes of the package are downloaded; 0 once it is unpacked.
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
    const size_t part = package.size() * 4 / 10;
    breaksOffAt = part;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), part);
    breaksOffAt = Never;
    EXPECT_EQ(install("1.2.0"), Installed);
    EXPECT_EQ(ranges, (std::vector<std::string>{"bytes=" + std::to_string(part) + "-"}));
    EXPECT_GE(percents.front(), 39);  // 40 percent, or a little less by rounding
    EXPECT_EQ(installed("noise"), noise);

    breaksOffAt = package.size() / 2;
    EXPECT_EQ(install("1.3.0"), Network);
    breaksOffAt = Never;
    EXPECT_EQ(install("1.4.0"), Installed);
    EXPECT_EQ(ranges, (std::vector<std::string>{""}));
}

TEST_F(UpdateTest, error_pages_are_no_part_of_a_package) {
    package = zipped(root + "made.zip", {{"a", std::string(5'000, 'a')}, {"b", "b"}});
    status = NotFound;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), 0u);
    status = Found;
    breaksOffAt = 2'000;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), 2'000u);
    status = Busy;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(partSize(), 2'000u);
    status = NoSuchPart;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(ranges.size(), 2u);  // the game has also tried to download the whole file
}

TEST_F(UpdateTest, an_address_that_leads_in_a_circle_is_given_up) {
    constexpr size_t mostRedirections = 10;
    status = Moved;
    EXPECT_EQ(install("1.2.0"), Network);
    EXPECT_EQ(ranges.size(), 1 + mostRedirections);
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

// Encrypts a file of the game, or its name.
constexpr char Key = 0x33;
std::string encrypted(std::string text) {
    for (char& c : text) c = char(c ^ Key);
    return text;
}

// Returns the game's list of encrypted files with these added. The list begins with its length. Each entry
// has the length of a file's name, the encrypted name, and the key.
std::string keysWith(std::initializer_list<std::string> files) {
    std::string keys = engine::readFile("qz_data/sb.data").value();
    for (const std::string& file : files) keys += char(file.size()) + encrypted(file) + Key;
    const auto length = uint32_t(keys.size() - sizeof(uint32_t));
    std::memcpy(keys.data(), &length, sizeof length);
    return keys;
}

TEST_F(UpdateTest, an_installed_package_is_in_use_at_once_and_after_a_restart) {
    enterMainCity();
    UpdateFrame::Init();
    const std::string table = "qz_data/Tips.xml", texts = "qz_data/text_en.xml";
    // Returns the first text of the table, and the width of a picture.
    const auto inUse = [&] {
        auto tips = Tinyxml_loader::LoadTiXmlCodument(table);
        return std::pair{Row(tips).child().i32("TxtID"),
                         engine::TextureCache::load("ui/res/logo.png")->getWidth()};
    };
    EXPECT_EQ(inUse(), std::pair(10'900'001, 520));

    // The package has a smaller picture, another text, and new keys for both tables.
    const std::string picture = (folder / "small.png").string();
    engine::Image::create(8, 8, 3)->savePng(picture);
    package = zipped(root + "made.zip", {{"qz_data/", ""},
                                         {"qz_data/sb.data", keysWith({table, texts})},
                                         {table, encrypted("<Tips><Tip TxtID='10900003'/></Tips>")},
                                         {texts, encrypted("<T><G><t Id='9999' Txt='News'/></G></T>")},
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
    startAnew();
    EXPECT_EQ(inUse(), std::pair(10'900'003, 8));
}

// A game server offers an update of single files, in a zip.
struct FileUpdateTest : UpdateTest {
    ~FileUpdateTest() override { VersionFrame::Instance()->Close(); }

    static void offer(const std::string& from) {
        MSG_RESP_VERSION_VALID m{.result = MSG_RESP_VERSION_VALID::UpdateIsOffered};
        setText(m.address, from);
        receive(m);
    }
    std::string updated(const std::string& name) {
        return engine::readFile(folder.string() + "/tmp/" + name).value_or("");
    }

    VersionManager& manager = *VersionManager::Instance();
};

TEST_F(FileUpdateTest, only_a_zip_with_a_plain_name_is_offered_to_the_player) {
    for (const char* wicked : {"http://127.0.0.1/user.tp", "http://127.0.0.1/..", "http://127.0.0.1/.zip"}) {
        offer(wicked);
        EXPECT_EQ(manager.GetState(), VersionManager::Refused) << wicked;
    }
}

TEST_F(FileUpdateTest, a_game_server_may_replace_single_files) {
    package =
        zipped(root + "made.zip", {{"info.xml", R"(<List><F File="Hero.xml"/><F/><F File="../user.tp"/>)"
                                                R"(<F File="a\..\user.tp"/><F File="sub/x.xml"/></List>)"},
                                   {"Hero.xml", "<new/>"},
                                   {"../user.tp", "mine"},
                                   {R"(a\..\user.tp)", "mine"},
                                   {"sub/x.xml", "x"}});
    offer(address);
    ASSERT_EQ(manager.GetState(), VersionManager::Offered);
    EXPECT_TRUE(VersionFrame::Instance()->layout()->GetControl("TipCanvs")->isVisible());
    tap(VersionFrame::Instance(), "TipCanvs");
    ASSERT_TRUE(until([this] { return manager.GetState() == VersionManager::Copying; }));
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
    EXPECT_EQ(updated("Hero.xml"), "<new/>");
    EXPECT_EQ(updated("sub/x.xml"), "x");
    EXPECT_NE(engine::readFile(folder.string() + "/user.tp"), "mine");  // the game may have written its own
    EXPECT_FALSE(std::filesystem::exists(folder / R"(tmp/a\..\user.tp)"));
    EXPECT_FALSE(std::filesystem::exists(folder / "files.zip"));

    // Since files were missing, the next start doesn't use the others either.
    startAnew();
    EXPECT_EQ(updated("Hero.xml"), "");
}

TEST_F(FileUpdateTest, a_download_that_fails_ends_the_update) {
    status = NotFound;
    offer(address);
    manager.RequestDownload();
    EXPECT_TRUE(until([this] { return manager.GetState() == VersionManager::Failed; }));
}

// The login server offers updated tables to each player.
struct TableUpdateTest : UpdateTest {
    // Returns a shipped table in which `now` replaces all matches of `before`.
    static Entries::value_type edited(const std::string& file, const std::string& before,
                                      const std::string& now) {
        const std::string path = "qz_data/" + file;
        std::string table = engine::readFile(path).value();
        Tinyxml_loader::EncryptXML2(path, table);
        table = std::regex_replace(table, std::regex(before), now);
        Tinyxml_loader::EncryptXML2(path, table);
        return {file, table};
    }
    static Entries::value_type soldiersFor(int dew) {
        return edited("Soldier.xml", "BuildCrystal=\"\\d+", "BuildCrystal=\"" + std::to_string(dew));
    }
    // Lets the servers have these tables, and offer them to players.
    void offer(const Entries& tables) {
        const std::string now = (folder / "now").string();
        std::filesystem::remove_all(now);
        engine::makeFolder(now + "/qz_data");
        for (const auto& [name, content] : tables) engine::writeFile(now + "/qz_data/" + name, content);
        server.offerTables(now, shippedAssets());
    }

    // Logs in, and downloads the update if the game offers it.
    testing::AssertionResult logsIn() {
        LoginAgain();
        asked = false;
        return until([this] {
            if (question->IsShow() && !std::exchange(asked, true)) tap(question, "TipCanvs");
            return game->GetState() == StateMainCity;
        });
    }
    // Returns the price of a Panhead in a drill yard.
    std::string price() {
        auto* screen = BarracksFrame::Instance();
        for (auto [id, building] : player->GetBuildingList())
            if (building->isA(HouseKind::DrillYard)) screen->Show(id);
        frames(20);  // until the window has opened
        return control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier")
            ->Data(0)
            ->Find<D_Label>("ItemCanvas.LabelCrys")
            ->GetText();
    }
    // Returns the score that ends the first level of the Best of Three, from its list of all levels.
    static std::string firstLevelEnds() {
        auto* screen = Best3RacingFrame::Instance();
        screen->Show();
        tap(screen, "CanvasMain.CanvsTop.CanvasRight.LvlCanvs");
        return control<D_ListBox>(screen, "CanvasIntro.ListBoxLevel")
            ->Data(1)
            ->Find<D_Label>("CanvasRankItem.ScoreLabel")
            ->GetText();
    }
    testing::AssertionResult hasCopiedOneFile() {
        return until([] {
            const VersionManager& update = *VersionManager::Instance();
            return update.GetState() == VersionManager::Copying && update.copied() == 1;
        });
    }
    int logins() const { return server.count(Requests::LogIn); }

    VersionFrame* question = VersionFrame::Instance();
    bool asked = false;  // whether the game has offered the update at the last login
};

TEST_F(TableUpdateTest, new_prices_count_at_once_and_until_another_version_is_installed) {
    enterMainCity();
    const std::string before = price();
    EXPECT_EQ(firstLevelEnds(), "100");
    // A damaged table doesn't lock anybody out: the shipped one is used.
    offer({soldiersFor(7),
           edited("text_en.xml", "\"Places\"", "\"Beds\""),
           edited("BestOfThree.xml", "MaxScore=\"\\d+", "MaxScore=\"77"),
           edited("Tips.xml", "TxtID=\"\\d+", "TxtID=\"10900003"),
           {"Building.xml", "<Buildings><Buil"}});
    ASSERT_TRUE(logsIn());
    EXPECT_TRUE(asked);
    EXPECT_EQ(price(), "7");
    EXPECT_EQ(firstLevelEnds(), "77");
    const auto* beds = control<D_Label>(BarracksFrame::Instance(), "CanvasMain.CanvasTop.LabelSpaceTag");
    EXPECT_EQ(beds->GetText(), "Beds");  // the screen was made before the update
    const auto* tip = control<D_Label>(LoadFrame::Instance(), "LoadCanvs.TipLabel");
    EXPECT_EQ(tip->GetText(), GetTextInfo(10'900'003));
    startAnew();
    ASSERT_TRUE(logsIn());
    EXPECT_FALSE(asked);
    EXPECT_EQ(price(), "7");

    // The next update replaces this one as a whole: without any table, it brings the shipped ones back.
    offer({});
    ASSERT_TRUE(logsIn());
    EXPECT_TRUE(asked);
    EXPECT_EQ(price(), before);

    offer({soldiersFor(8)});
    ASSERT_TRUE(logsIn());
    EXPECT_EQ(price(), "8");
    server.offeredTables = "";
    device.version = "1.3.0";
    startAnew();
    ASSERT_TRUE(logsIn());
    EXPECT_EQ(price(), before);
    EXPECT_FALSE(std::filesystem::exists(folder / "tmp"));
}

TEST_F(TableUpdateTest, a_damaged_update_keeps_nobody_out_and_is_offered_again) {
    enterMainCity();
    server.offeredTables = address;
    package = "no zip";
    testing::internal::CaptureStderr();
    EXPECT_TRUE(logsIn());
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("files.zip is damaged"));

    package =
        zipped(root + "made.zip", {{"info.xml", R"(<List><F File="Soldier.xml"/></List>)"}, soldiersFor(5)});
    ASSERT_TRUE(logsIn());
    EXPECT_TRUE(asked);
    EXPECT_EQ(price(), "5");
}

TEST_F(TableUpdateTest, the_login_waits_until_the_update_is_installed) {
    enterMainCity();
    offer({soldiersFor(7), edited("Skill.xml", "Lvl=\"\\d+", "Lvl=\"1"),
           edited("Magic.xml", "NameId=\"\\d+", "NameId=\"1")});
    const int before = logins();
    LoginAgain();
    ASSERT_TRUE(until([this] { return question->IsShow(); }));
    constexpr int minute = 60 * FramesASecond;
    frame(minute);
    EXPECT_TRUE(question->IsShow());
    EXPECT_EQ(logins(), before + 1);

    // If the connection is lost while the files are copied, the next login waits for the rest.
    tap(question, "TipCanvs");
    ASSERT_TRUE(hasCopiedOneFile());
    LoginAgain();
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_EQ(logins(), before + 2);
    EXPECT_EQ(price(), "7");
}

TEST_F(TableUpdateTest, an_update_may_be_installed_before_the_login_server_answers) {
    enterMainCity();
    offer({soldiersFor(7)});
    LoginAgain();
    ASSERT_TRUE(until([this] { return question->IsShow(); }));
    tap(question, "TipCanvs");
    ASSERT_TRUE(hasCopiedOneFile());
    const int before = logins();
    LoginAgain();
    while (VersionManager::Instance()->isUpdating()) frames(1);  // the servers don't run meanwhile
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_EQ(logins(), before + 1);
    EXPECT_EQ(price(), "7");
}

TEST_F(TableUpdateTest, a_player_in_the_town_gets_new_prices_by_logging_in_again) {
    enterMainCity();
    offer({soldiersFor(9)});
    MSG_RESP_VERSION_VALID m{.result = MSG_RESP_VERSION_VALID::UpdateIsOffered};
    setText(m.address, server.offeredTables);
    receive(m);
    const StaticDB* before = StaticDB::Instance();
    tap(question, "TipCanvs");
    ASSERT_TRUE(hasCopiedOneFile());
    EXPECT_EQ(StaticDB::Instance(), before);  // the town keeps its tables meanwhile
    ASSERT_TRUE(until([this] { return game->GetState() == StateLoading; }));
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_EQ(price(), "9");
}

TEST_F(TableUpdateTest, an_update_that_ends_while_the_town_loads_counts_for_the_whole_town) {
    enterMainCity();
    offer({soldiersFor(9)});
    MSG_RESP_VERSION_VALID m{.result = MSG_RESP_VERSION_VALID::UpdateIsOffered};
    setText(m.address, std::exchange(server.offeredTables, ""));
    LoginAgain();
    ASSERT_TRUE(until([this] { return game->GetState() == StateLoading; }));
    receive(m);
    tap(question, "TipCanvs");
    ASSERT_TRUE(until([] { return VersionManager::Instance()->GetState() == VersionManager::Done; }));
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    for (auto [id, building] : player->GetBuildingList())
        EXPECT_EQ(building->GetBuildInfo(), buildingTables().GetBuildInfo(building->GetBaseID())) << id;
}

}  // namespace
