// The settings: switches, linked accounts, feedback and the language.
#include <fstream>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Setting/LangFrame.h"
#include "Classes/UI/Setting/SettingFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/files/Files.h"
#include "server/Pages.h"
#include "tests/support/Assets.h"
#include "tests/support/GameTest.h"

namespace {

enum : uint32_t { TextLowGraphics = 31659, TextOn = 34076, TextOff = 34088, TextLinked = 34100 };

struct SettingsTest : GameTest {
    SettingFrame* window = SettingFrame::Instance();

    SettingsTest() {
        enterMainCity();
        config = clientConfig();
    }
    ~SettingsTest() override {
        g_Lang = Language::English;
        g_bAmazonLanguage = g_bLowConfig = false;
        AuthManager::Instance()->isBound = false;
        clientConfig() = config;
    }
    std::string label(const std::string& path) { return textOf(window, path); }

    ClientConfig config;  // the game's settings, restored at the end
};

TEST_F(SettingsTest, switches_survive_a_restart) {
    window->Show();
    AudioManager* audio = AudioManager::Instance();
    const std::string music = "MainCanvas.MusicCanvs.BtnCanvs", sound = "MainCanvas.SoundCanvs.BtnCanvs";
    for (bool on : {false, true}) {
        doubleTap(window, music);
        doubleTap(window, sound);
        EXPECT_EQ(label(music + ".TxtLabel"), GetTextInfo(on ? TextOn : TextOff));
        EXPECT_EQ(control<D_Image>(window, music + ".ImgBkg")->IsGray(), !on);
        audio->SetPlayBackgroundAudio(!on, false);
        audio->SetPlayEffectAudion(!on, false);
        _openLocalFile();
        EXPECT_EQ(audio->playsMusic(), on);
        EXPECT_EQ(audio->playsEffects(), on);
    }

    // Switching to simple graphics restarts the game.
    tap(window, "MainCanvas.MidCanvs.LowCanvs");
    EXPECT_EQ(game->GetState(), StateLogin);
    g_bLowConfig = false;
    _openLocalFile();
    EXPECT_TRUE(g_bLowConfig);
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    window->Show();
    EXPECT_EQ(label("MainCanvas.MidCanvs.LowCanvs.Label"), GetTextInfo(TextLowGraphics));
}

TEST_F(SettingsTest, the_sample_servers_have_all_pages_to_which_buttons_lead) {
    for (const std::string& address :
         {config.terms, config.privacy, config.forum, config.submitBug, config.liveChat}) {
        const size_t path = address.find('/', strlen("http://"));
        ASSERT_NE(path, address.npos) << address;
        EXPECT_NE(sample::pageAt(server.world, address.substr(path)), "") << address;
    }
}

TEST_F(SettingsTest, buttons_without_a_web_address_are_hidden) {
    clientConfig().forum.clear();
    clientConfig().facebook.clear();
    g_Lang = Language::Russian;
    window->Show();
    EXPECT_TRUE(isShown(window, "MainCanvas.VKCanvs"));
    constexpr float firstPlace = 632;  // of the optional buttons
    EXPECT_EQ(control<D_Control>(window, "MainCanvas.VKCanvs")->getPosition().x, firstPlace);
    for (const char* hidden :
         {"FBFansCanvs", "LumoxaCanvs", "MidCanvs.ForumCanvs", "LiveSupportCanvs", "GCMCanvs"})
        EXPECT_TRUE(isHidden(window, std::string("MainCanvas.") + hidden)) << hidden;
}

TEST_F(SettingsTest, an_edition_for_a_store_offers_languages_and_support) {
    g_bAmazonLanguage = true;
    window->Show();
    EXPECT_TRUE(isShown(window, "MainCanvas.MidCanvs.ForumCanvs"));
    EXPECT_TRUE(isShown(window, "MainCanvas.LiveSupportCanvs"));
    for (const char* hidden : {"LumoxaCanvs", "VekCanvs.BindCanvs"})
        EXPECT_TRUE(isHidden(window, std::string("MainCanvas.") + hidden)) << hidden;
    EXPECT_TRUE(control<D_Control>(window, "MainCanvas.MidCanvs.LangCanvs")->IsTouchEnable());
}

TEST_F(SettingsTest, a_linked_account_cannot_be_linked_again) {
    AuthManager* account = AuthManager::Instance();
    account->googleMail.clear();
    window->Show();
    tap(window, "MainCanvas.VekCanvs.ChangeCanvs");
    EXPECT_TRUE(isHidden(window, "MainCanvas"));
    EXPECT_TRUE(isShown(window, "AccountBindCanvas.ItemCanvas1"));
    EXPECT_TRUE(isHidden(window, "AccountBindCanvas.GMailCanvs"));
    // If the player declines to begin a new town as a guest, the same page is shown again.
    tap(window, "AccountBindCanvas.ItemCanvas1.ImgBtn");
    tap(AlertFrame::Instance(), "CanvasMain.CloseImg");
    EXPECT_TRUE(window->IsShow());
    EXPECT_TRUE(isShown(window, "AccountBindCanvas.ItemCanvas1"));
    tap(window, "BackImg");
    EXPECT_TRUE(isShown(window, "MainCanvas"));

    account->isBound = true;
    window->UnDisplayBindCanvs();
    EXPECT_EQ(label("MainCanvas.VekCanvs.BindCanvs.Label"), GetTextInfo(TextLinked));
    tap(window, "MainCanvas.VekCanvs.BindCanvs");
    EXPECT_TRUE(isShown(window, "MainCanvas"));
}

TEST_F(SettingsTest, switching_to_a_linked_account_opens_its_town) {
    AuthManager* account = AuthManager::Instance();
    window->Show();
    window->SetFrameTab(SettingBind);
    window->DoAccountBind("tilda@example.org", "Tilda");
    ASSERT_TRUE(until([&] { return account->isBound; }));
    EXPECT_EQ(sample::linkedTo(server.world, "Tilda"), player->GetUserId());

    AlertFrame::Instance()->Close();
    window->Show();
    window->SetFrameTab(SettingChange);
    window->DoAccountBind("tilda@example.org", "Tilda");
    ASSERT_TRUE(until([this] { return game->GetState() != StateMainCity; }));
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_EQ(player->GetUserId(), sample::Tilda);
    EXPECT_TRUE(account->isBound);
}

TEST_F(SettingsTest, long_feedback_is_cut_after_a_whole_character) {
    window->Show();
    window->SetFrameTab(SettingFeedback);
    tap(window, "FeedBackCanvs.SendCanvs");
    std::string text = "a";
    while (text.size() < 300) text += "ü";
    auto* field = control<D_EditBox>(window, "FeedBackCanvs.ContentEdit");
    field->SetText(text);
    tap(window, "FeedBackCanvs.SendCanvs");
    EXPECT_EQ(field->GetText(), "");
    ASSERT_TRUE(until([this] { return server.count(Requests::SendFeedback) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_FEEDBACK>().text, text.substr(0, 255));
}

TEST_F(SettingsTest, the_language_can_be_changed_and_changed_back) {
    // Prepares an edition with two languages, for a store whose players can choose one.
    const auto ship = [&](const char* name, const std::string& text) {
        std::filesystem::create_directories((folder / "more" / name).parent_path());
        std::ofstream(folder / "more" / name) << text;
    };
    ship("font/lang.xml",
         "<L default='2' FontRoot='font/'><a Id='2' Name='English' file='qz_data/text_en.xml' Font='font/'/>"
         "<a Id='4' Name='Deutsch' file='font/de.xml' Font='font/' FontFixed='0'/></L>");
    ship("font/de.xml", "<T><a><b Id='1701' Txt='Einstellungen'/></a></T>");
    engine::addSearchPath((folder / "more").string(), true);
    textTables()._initLang();
    g_bAmazonLanguage = true;
    const std::string english = GetTextInfo(Texts::Settings);

    for (const std::string& title : {std::string("Einstellungen"), english}) {
        SCOPED_TRACE(title);
        window->Show();
        tap(window, "MainCanvas.MidCanvs.LangCanvs");
        auto* list = control<D_ListBox>(window, "MainCanvas.LanListCanvs.LangListBox");
        ASSERT_EQ(list->Count(), 1);
        tap(list->Data(0)->Find("ItemCanvs"));
        EXPECT_FALSE(window->IsShow());
        EXPECT_EQ(game->GetState(), StateLogin);
        ASSERT_TRUE(until([&] { return game->GetState() == StateMainCity; }));
        window->Show();
        EXPECT_EQ(label("TitleLabel"), title);
        window->Close();
    }

    // With a single language the button is disabled.
    ship("font/lang.xml",
         "<L default='2'><a Id='2' Name='English' file='qz_data/text_en.xml' Font='font/'/></L>");
    textTables()._initLang();
    window->Show();
    EXPECT_FALSE(control<D_Control>(window, "MainCanvas.MidCanvs.LangCanvs")->IsTouchEnable());
    engine::hostFolders(shippedAssets(), folder.string());
    textTables()._initLang();
}

TEST_F(SettingsTest, the_current_language_cannot_be_chosen_again) {
    LangFrame* languages = LangFrame::Instance();
    languages->Show();
    auto* list = control<D_ListBox>(languages, "LangListBox");
    constexpr int all = 18;
    ASSERT_EQ(list->Count(), all);
    for (int i = 0; i < all; ++i)
        EXPECT_EQ(list->Data(i)->Find("ItemCanvs")->IsTouchEnable(), i + 1 != g_Lang) << i;
    tap(languages, "CloseCanvs");
    EXPECT_FALSE(languages->IsShow());
}

}  // namespace
