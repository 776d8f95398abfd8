// What the game requests from the device: web pages, its language, and reminders. `Phone` replaces the Java
// side.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/WebAddress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/scene/Host.h"
#include "engine/scene/Layer.h"
#include "tests/support/GameTest.h"

namespace {

struct Phone : engine::JavaHost {
    std::string language;
    std::string last;     // the last call: the method's name, and the texts among its arguments
    bool browses = true;  // whether a page can be opened inside the game

    std::optional<engine::JavaValue> call(const char*, const char* method, const char*,
                                          const std::vector<engine::JavaValue>& arguments) override {
        const std::string name = method;
        if (name == "getSysLanguage") return language;
        if (name == "openBrowserSkip" && !browses) return {};
        last = name;
        for (auto& argument : arguments)
            if (auto text = std::get_if<std::string>(&argument)) last += ' ' + *text;
        return engine::JavaValue();
    }
};

struct PlatformImplTest : GameTest {
    PlatformImpl& platform = *PlatformImpl::getInstance();
    Phone phone;
    const ClientConfig before = clientConfig();

    PlatformImplTest() {
        engine::setJavaHost(&phone);
        clientConfig().forum = "https://Forum.example.org/start";
        clientConfig().submitBug = "https://help.example.org:8080/";
        clientConfig().facebook = "https://social.example.com/";
        // Some placeholders are wrong on purpose: the game has to bear them.
        clientConfig().urlParameters = "key=%s&id=%s&name=%s&lang=%9$s%n%s%s%s%s%s&l=%s";
        player->SetUserId(1001);
        player->SetName("Til & da");
        AuthManager::Instance()->SetAccessKey("secret");
    }
    ~PlatformImplTest() override {
        platform.HideMask();
        engine::setJavaHost(&device);
        clientConfig() = before;
        player->SetName("");
        g_Lang = Language::NoneYet;
    }
};

TEST_F(PlatformImplTest, only_our_own_web_pages_get_the_players_id_and_key) {
    struct Case {
        const char* address;
        bool ours;
    };
    for (Case c : {Case{"https://forum.example.org/x", true},
                   {"HTTPS://HELP.example.org", true},
                   {"http://help.example.org", false},
                   {"https://social.example.com/page", false},
                   {"https://evil.com/?https://forum.example.org/", false},
                   {"https://forum.example.org@evil.com/", false},
                   {"https://evil.com\\@forum.example.org/", false},
                   {"https://forum.example.org.evil.com/", false}}) {
        std::string address = platform.UrlAddParam(c.address);
        EXPECT_EQ(address.find("secret") != std::string::npos, c.ours) << address;
        EXPECT_EQ(address.find("1001") != std::string::npos, c.ours) << address;
    }
}

TEST_F(PlatformImplTest, the_parameters_of_a_web_page_are_encoded_and_appended_once) {
    g_Lang = Language::German;
    clientConfig().urlParameters = "k=%s&i=%s&n=%s&v=%s&d=%s&s=%s&d2=%s&v2=%s&l=%s";
    EXPECT_EQ(platform.UrlAddParam("https://forum.example.org"),
              "https://forum.example.org?k=secret&i=1001&n=Til+%26+da&v=&d=&s=&d2=&v2=&l=de");
    EXPECT_TRUE(platform.UrlAddParam("https://a.org/?x=1").starts_with("https://a.org/?x=1&k="));
    EXPECT_EQ(platform.UrlAddParam("https://a.org/?x=1&"), "https://a.org/?x=1&");

    // The parameters have 511 characters at most, or fewer if an encoded letter would be cut.
    const std::string page = "https://forum.example.org?";
    const auto length = [&](size_t lettersBeforeSign) {
        AuthManager::Instance()->SetAccessKey(std::string(lettersBeforeSign, 'k') + "&" +
                                              std::string(600, 'k'));
        return platform.UrlAddParam("https://forum.example.org").size() - page.size();
    };
    EXPECT_EQ(length(506), 511u);  // "k=", the key's beginning and "%26"
    EXPECT_EQ(length(507), 509u);
    EXPECT_EQ(length(508), 510u);
    EXPECT_EQ(length(509), 511u);
}

TEST_F(PlatformImplTest, the_mask_over_the_game_is_removed_when_a_page_closes_or_fails) {
    engine::Layer* layer = D_UI::Instance()->GetLayer();
    const size_t children = layer->children().size();
    layer->setTouchEnabled(true);
    platform.OpenGrowserSkip("https://forum.example.org/");
    platform.ShowMask();
    EXPECT_EQ(layer->children().size(), children + 1);
    EXPECT_FALSE(layer->isTouchEnabled());
    EXPECT_TRUE(phone.last.starts_with("openBrowserSkip https://forum.example.org/?"));
    platform.WebColosedNotice();
    EXPECT_EQ(layer->children().size(), children);
    EXPECT_TRUE(layer->isTouchEnabled());

    phone.browses = false;
    platform.OpenGrowserSkip("https://forum.example.org/");
    EXPECT_EQ(layer->children().size(), children);
    layer->setTouchEnabled(false);
}

TEST_F(PlatformImplTest, browsers_get_only_web_pages_and_the_store_only_its_own_addresses) {
    EXPECT_FALSE(isWebPage("javascript:alert(1)"));
    EXPECT_FALSE(isWebPage("file:///data/user.tp"));
    EXPECT_FALSE(isWebPage("https://"));
    platform.OpenGrowserSkip("intent://x");
    platform.BrowserToJump("market://x");
    platform.BrowerToMarket("intent://x");
    EXPECT_EQ(phone.last, "");
    platform.BrowserToJump("*anything");
    EXPECT_TRUE(phone.last.starts_with("browserToJump https://help.example.org:8080/?"));
    for (const char* shop :
         {"market://details?id=org.example", "https://store.example.org/", "org.example"}) {
        platform.BrowerToMarket(shop);
        EXPECT_TRUE(phone.last.ends_with(shop)) << phone.last;
    }
}

TEST_F(PlatformImplTest, the_devices_language_is_used_only_if_the_app_store_requires_it) {
    phone.language = "en";
    g_bAmazonLanguage = false;
    EXPECT_EQ(platform.getSysLanguage(), -1);
    g_bAmazonLanguage = true;
    EXPECT_EQ(platform.getSysLanguage(), Language::English);
    phone.language = "pt";
    EXPECT_EQ(platform.getSysLanguage(), -1);
    g_bAmazonLanguage = false;
}

TEST_F(PlatformImplTest, a_player_without_a_name_cannot_open_the_webcast) {
    g_Lang = Language::English;
    platform.openLiveWebcast();
    EXPECT_EQ(phone.last, "openLiveWebcast 1001 Til & da");
    phone.last.clear();
    player->SetName("");
    platform.openLiveWebcast();
    EXPECT_EQ(phone.last, "");
}

TEST(Reminders, at_most_three_are_scheduled_and_none_after_three_in_a_day) {
    Reminders reminders;
    constexpr int64_t user = 1, start = 1'000'000;
    // Adds a reminder at the time `now`. Both times are in seconds after `start`.
    auto add = [&](int id, int64_t fires, int64_t now = 0) {
        reminders.add(user, {id, start + fires, ""}, start + now);
    };
    auto ids = [&] {
        std::vector<int> all;
        for (auto& reminder : reminders.scheduled(user)) all.push_back(reminder.id);
        return all;
    };
    for (int id : {1, 2, 3, 4}) add(id, id * 100);
    EXPECT_EQ(ids(), (std::vector{1, 2, 3}));
    add(5, 50);
    EXPECT_EQ(ids(), (std::vector{5, 1, 2}));
    add(5, 250);  // the same reminder, now later
    EXPECT_EQ(ids(), (std::vector{1, 2, 5}));
    reminders.remove(user, 1);
    EXPECT_EQ(ids(), (std::vector{2, 5}));

    add(6, 10'000, 5'000);
    add(7, 10'000, 20'000);
    add(8, 30'000, 20'000);
    EXPECT_EQ(ids(), (std::vector<int>{}));
    add(8, 200'000, 87'000);  // the next day
    EXPECT_EQ(ids(), (std::vector{8}));
}

}  // namespace
