// What the publisher announces: the news that open after the login, and the screens with short and long
// announcements.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Activity/NewActivityFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"
#include "tests/support/GameTest.h"

namespace {

using engine::formatText;

struct AnnouncementTest : GameTest {
    AnnouncementTest() { enterMainCity(); }
    ~AnnouncementTest() override { Screens::closeAll(); }
};

}  // namespace

TEST_F(GameTest, the_news_open_once_after_the_login) {
    std::string& feed = server.documents["/events"];
    const std::string closed = "<isOpen>0", open = "<isOpen>1";
    feed.replace(feed.find(closed), closed.size(), open);  // as when a new fair has begun
    enterMainCity();
    const auto newsAreOpen = [] {
        usleep(1'000);            // the feed is downloaded meanwhile
        g_bDoCheckNotify = true;  // lets the news open, as after a window that the player has closed
        return Screens::isShown("ActivityExFrame");
    };
    EXPECT_TRUE(until(newsAreOpen));
    Screens::close("ActivityExFrame", false);
    for (int check = 1; check <= 2; ++check) {
        frame(3);
        EXPECT_FALSE(newsAreOpen());
    }
}

TEST_F(AnnouncementTest, an_announcement_shows_all_of_its_buttons) {
    constexpr int toShop = 9, toDungeons = 5;  // numbers that the publisher's event service uses
    std::string buttons;
    for (int kind : {toShop, toShop, toShop, toShop, toDungeons})
        buttons += formatText("<array><ButtonName>Go</ButtonName><ButtonType>%d</ButtonType></array>", kind);
    InfoFeeds()._completeActivityInfoEx("<a><b><ActivityReport><array><Name>Fair</Name><ActivityButton>" +
                                        buttons + "</ActivityButton></array></ActivityReport></b></a>");
    auto* news = NewActivityExFrame::Instance();
    news->Show();
    auto* row = control<D_Canvas>(news, "CanvasInfo.CanvasContent.CanvasBtn");
    float right = 0;  // right edge of the last button
    for (const auto& button : row->controls()) {
        SCOPED_TRACE(button->GetName());
        EXPECT_TRUE(button->IsVisibleEx());
        EXPECT_GE(button->getPositionX(), right);
        right = button->getPositionX() + float(button->Width()) * button->getScale();
    }
    EXPECT_LE(right, float(row->Width()) + 1);
    ASSERT_EQ(row->controls().size(), 5u);
    tap(row->controls().back());
    EXPECT_TRUE(Screens::isShown("DungenMainFrame"));
}

TEST_F(AnnouncementTest, only_the_publishers_own_pages_get_the_players_key) {
    struct Browser : Device {
        std::optional<engine::JavaValue> call(const char* type, const char* method, const char* signature,
                                              const std::vector<engine::JavaValue>& values) override {
            if (method == std::string("openBrowserSkip")) opened = std::get<std::string>(values.at(0));
            return Device::call(type, method, signature, values);
        }
        std::string opened;
    } browser;
    engine::setJavaHost(&browser);
    AuthManager::Instance()->SetAccessKey("secret");
    auto* news = NewActivityFrame::Instance();
    for (const auto& [page, isOwn] : {std::pair(serverAddress + "/fair", true),
                                      {serverAddress + "/fair?day=2", true},
                                      {"https://fair.example.org/", false}}) {
        constexpr int toPage = 2;  // the button opens a web page
        InfoFeeds()._completeActivityInfo(formatText(
            "<a><b><ActivityReport><array><Name>Fair</Name><TaskID>%d</TaskID><Url>%s</Url></array>"
            "</ActivityReport></b></a>",
            toPage, page));
        news->Show();
        tap(news, "CanvasInfo.CanvasContent.OkBtn");
        EXPECT_TRUE(browser.opened.starts_with(page)) << browser.opened;
        EXPECT_EQ(browser.opened.find("signed_key=secret") != std::string::npos, isOwn) << browser.opened;
        PlatformImpl::getInstance()->WebColosedNotice();
        news->Close(false);
    }
    engine::setJavaHost(&device);
}
