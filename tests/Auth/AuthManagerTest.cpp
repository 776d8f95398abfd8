// Accounts of the account service: logins, and how an account is linked or changed. `Host` replaces the game,
// and the sample server the service.
#include <unistd.h>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Auth/VekUms.h"
#include "Classes/Platform/base/Alerts.h"
#include "engine/base/MainThread.h"
#include "engine/base/Time.h"
#include "engine/net/Http.h"
#include "server/SampleServer.h"

namespace {

enum : uint32_t { TextMailTaken = 34139, TextAccountTaken = 34140, TextBoundAlready = 34141 };
const std::string bindFailed = "34102", bindingNow = "34111";  // ids of texts, as `Host::tip` shows them
constexpr float dotTime = 0.31f;                               // seconds after which another dot appears
constexpr float oneFrame = 0.03f;

struct Host : AuthHost {
    std::vector<uint32_t> lines;  // texts on the login screen
    std::vector<uint32_t> toasts;
    std::vector<int> alerts;
    std::string tip;  // the text of the open alert: its id, and what follows it
    int64_t remembered = 0, switchedTo = 0;

    void status(uint32_t text, int) override { lines.push_back(text); }
    void toast(uint32_t text) override { toasts.push_back(text); }
    void alert(int kind) override { alerts.push_back(kind); }
    void setAlertText(uint32_t text, const std::string& more) override { tip = std::to_string(text) + more; }
    int shownAlert() override { return alerts.empty() ? 0 : alerts.back(); }
    void closeAlert() override { alerts.clear(); }
    int64_t rememberedUser() override { return remembered; }
    std::string deviceId() override { return "my device"; }
    std::string otherDeviceIds() override { return "old,my device,,older"; }
    void loginByDevice(const std::string&) override {}
    void askThirdLogin() override {}
    void askVKLogin() override {}
    void registerUser(int64_t) override {}
    void save() override {}
    void bound() override {}
    void switched(int64_t userId) override { switchedTo = userId; }
};

struct AuthManagerTest : testing::Test {
    Host host;
    SampleServer server;
    AuthManager auth;
    int done = 0;

    AuthManagerTest() {
        auth.setHost(&host);
        VekUms::Instance().addresses = {server.httpAddress()};
    }
    // Ends all requests, so that their answers don't arrive in the next test.
    ~AuthManagerTest() override { engine::endFetches(); }

    // Lets the server answer until the condition is true. Returns false after 2 seconds.
    bool until(auto condition) {
        constexpr int mostSteps = 20'000, microseconds = 100;
        for (int i = 0; i < mostSteps; ++i) {
            if (condition()) return true;
            server.step();
            engine::runMainThreadTasks();
            usleep(microseconds);
        }
        return false;
    }
};

TEST_F(AuthManagerTest, a_remembered_account_is_used_without_a_request) {
    host.remembered = 77;
    constexpr bool fromFile = true;
    auth.SetAccessKey("key", fromFile);
    auth.RequestVEKIDByGuest([this] { ++done; });
    EXPECT_EQ(done, 1);
    EXPECT_EQ(auth.GetUserId(), 77);
    auth.RequestVEKIDByGuest([this] { ++done; });
    EXPECT_EQ(done, 1);
}

TEST_F(AuthManagerTest, a_new_guest_is_refused_if_all_accounts_are_taken) {
    int64_t player = sample::Tilda;  // the first of the five accounts that the server has for guests
    for (const char* phone : {"a", "b", "c", "d", "e"})
        server.world.find(player++)->get<sample::Profile>().device = phone;
    auth.ThirdLogin(server.httpAddress() + "/public/guest_user_login_vek?m_guest=f");
    EXPECT_TRUE(until([this] { return !host.lines.empty(); }));
    constexpr uint32_t textNoHillIsFree = 994390;
    EXPECT_EQ(host.lines.back(), textNoHillIsFree);
    EXPECT_EQ(auth.GetUserId(), 0);
}

TEST_F(AuthManagerTest, each_result_of_linking_an_account_shows_its_own_message) {
    struct Case {
        const char* reply;
        uint32_t toast;
        int alert;
        std::string tip;
    };
    for (const Case& c : {Case{R"({"errCode":10015})", TextMailTaken, 0, ""},
                          {R"({"errCode":"10019"})", TextAccountTaken, 0, ""},
                          {R"({"errCode":10023})", TextBoundAlready, 0, ""},
                          {R"({"errCode":12345})", 0, AlertLinkingFailed, bindFailed + "(12345)"},
                          {"<html>", 0, AlertLinkingFailed, bindFailed + "(-1)"},
                          {R"({"errCode":0,"result":{"0":{"return":1}}})", 0, AlertLinked, ""}}) {
        SCOPED_TRACE(c.reply);
        server.documents["/bind"] = c.reply;
        host.toasts.clear();
        host.alerts.clear();
        host.tip.clear();
        auth.BindAccount(server.httpAddress() + "/bind");
        auth.BindAccount(server.httpAddress() + "/bind");  // ignored, as the first request is still running
        EXPECT_TRUE(until([this] { return !host.toasts.empty() || !host.alerts.empty(); }));
        EXPECT_EQ(host.toasts, c.toast ? std::vector{c.toast} : std::vector<uint32_t>());
        EXPECT_EQ(host.alerts, c.alert ? std::vector{c.alert} : std::vector<int>());
        EXPECT_EQ(host.tip, c.tip);
        EXPECT_EQ(auth.isBound, c.alert == AlertLinked);
    }
    EXPECT_EQ(server.urls.size(), 6u);
}

TEST_F(AuthManagerTest, a_failed_switch_keeps_the_current_account) {
    auth.SetUserId(77);
    server.failing["/switch"] = 500;
    auth.SwitchAccount(server.httpAddress() + "/switch");
    EXPECT_TRUE(until([this] { return !host.alerts.empty(); }));
    EXPECT_EQ(host.alerts, std::vector<int>{AlertAccountNotChanged});
    EXPECT_EQ(server.urls, std::vector<std::string>{"/switch"});  // no login as a guest has followed
    EXPECT_EQ(auth.GetUserId(), 77);
}

TEST_F(AuthManagerTest, a_refused_switch_closes_the_alert_that_the_player_cannot_close) {
    server.documents["/switch"] = R"({"errCode":10001})";
    auth.SwitchAccount(server.httpAddress() + "/switch");
    auth.HearbeatBindAccount(oneFrame);
    EXPECT_EQ(host.alerts, std::vector<int>{AlertChangingAccount});
    EXPECT_TRUE(until([this] { return !host.toasts.empty(); }));
    EXPECT_TRUE(host.alerts.empty());
}

TEST_F(AuthManagerTest, a_switch_uses_the_new_account_and_its_key) {
    server.documents["/switch"] = R"({"errCode":0,"result":[{"vekid":"5000000000","access_key":"new"}]})";
    auth.SwitchAccount(server.httpAddress() + "/switch");
    EXPECT_TRUE(until([this] { return host.switchedTo != 0; }));
    EXPECT_EQ(host.switchedTo, 5'000'000'000);
    EXPECT_EQ(auth.GetAccessKey(), "new");
    EXPECT_GT(auth.keyTime, 0);
}

TEST_F(AuthManagerTest, linking_an_account_ends_after_thirty_seconds_without_an_answer) {
    engine::Time::step(0);
    server.documents["/bind"] = "{}";
    auth.BindGMailAccount("tilda@example.com", "token");
    std::vector<std::string> tips;
    for (int i = 0; i < 4; ++i) {
        auth.HearbeatBindAccount(dotTime);
        tips.push_back(host.tip);
    }
    EXPECT_EQ(tips, (std::vector{bindingNow + ".", bindingNow + "..", bindingNow + "...", bindingNow + "."}));
    // The text of another alert isn't changed.
    host.alerts = {AlertCallForMembers};
    host.tip.clear();
    auth.HearbeatBindAccount(dotTime);
    EXPECT_EQ(host.alerts, std::vector<int>{AlertCallForMembers});
    EXPECT_EQ(host.tip, "");

    engine::Time::step(30'001);
    host.alerts.clear();
    auth.HearbeatBindAccount(oneFrame);
    auth.HearbeatBindAccount(oneFrame);
    EXPECT_EQ(host.alerts, std::vector<int>{AlertLinkingFailed});
}

TEST_F(AuthManagerTest, a_provider_login_uses_the_address_of_the_last_login) {
    server.documents["/provider"] = "{}";
    server.documents["/bind"] = "{}";
    auth.ThirdLogin(server.httpAddress() + "/provider");
    EXPECT_TRUE(until([this] { return server.urls.size() == 1; }));
    auth.BindAccount(server.httpAddress() + "/bind");
    EXPECT_TRUE(until([this] { return !host.alerts.empty(); }));
    auth.RequestVEKIDByThird([] {});
    EXPECT_TRUE(until([this] { return server.urls.size() == 3; }));
    EXPECT_EQ(server.urls.back(), "/provider");
}

TEST_F(AuthManagerTest, only_devices_that_are_not_linked_yet_are_linked) {
    EXPECT_EQ(AuthManager::UrlEncode("aZ9-._~ &ü"), "aZ9-._~+%26%C3%BC");
    auth.boundDevices = "old,new";
    auth.CheckBindToVekByKey();
    EXPECT_EQ(auth.devicesToBind(), (std::vector<std::string>{"my device", "older"}));
}

}  // namespace
