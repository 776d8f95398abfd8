// What the game reports to analytics services, and its video offers.
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "tests/support/GameTest.h"

namespace {

// Editions of the game, by their `g_GameID`, and what they report to the two services FB and AF (Events.cpp).
constexpr uint32_t PurchasesToFB = 4071383305;     // to FB only purchases and spent sparks
constexpr uint32_t AllToFB = 4071183305;           // all events
constexpr uint32_t WithoutPurchases = 4070913314;  // nothing to FB, only milestones to AF
constexpr uint32_t AnyOther = 7;                   // nothing to FB

const std::vector<std::string> Nothing;

struct MarketingTest : GameTest {
    struct Phone : engine::JavaHost {
        std::vector<std::string> reports;  // the methods that were called, each with its arguments
        std::optional<engine::JavaValue> call(const char*, const char* method, const char*,
                                              const std::vector<engine::JavaValue>& arguments) override {
            if (std::string(method).starts_with("tracking")) {
                std::string report = method;
                for (const auto& argument : arguments) {
                    if (auto number = std::get_if<int>(&argument)) report += ' ' + std::to_string(*number);
                    if (auto text = std::get_if<std::string>(&argument)) report += ' ' + *text;
                }
                reports.push_back(report);
            }
            return engine::JavaValue();
        }
    } phone;

    MarketingTest() {
        engine::setJavaHost(&phone);
        player->SetUserId(1001);
        UserLocalData::Instance()->ClearData();
    }
    ~MarketingTest() override { engine::setJavaHost(&device); }
    // Returns what this edition reports while `happens` runs.
    std::vector<std::string> reportsOf(uint32_t edition, const std::function<void()>& happens) {
        g_GameID = edition;
        phone.reports.clear();
        happens();
        return phone.reports;
    }
};

TEST_F(MarketingTest, each_edition_reports_only_its_own_events) {
    const std::string
        fb = "trackingFBEvent 4 fb_num_items:2&fb_currency:USD",
        af = "trackingAFEvent af_purchase userid:1001&af_revenue:4.99&af_quantify:2&af_currency:USD";
    auto purchase = [] { NC::Notify(NC::Purchased, 4.99f, 2); };
    auto power = [] { NC::Notify(NC::PowerRaised, std::string("fb_level:3")); };
    EXPECT_EQ(reportsOf(PurchasesToFB, purchase), (std::vector{fb, af}));
    EXPECT_EQ(reportsOf(PurchasesToFB, power), Nothing);
    EXPECT_EQ(reportsOf(AllToFB, power), (std::vector<std::string>{"trackingFBEvent 1 fb_level:3"}));
    EXPECT_EQ(reportsOf(WithoutPurchases, purchase), Nothing);
    EXPECT_EQ(reportsOf(AnyOther, purchase), (std::vector{af}));
}

TEST_F(MarketingTest, progress_is_reported_once_for_each_player) {
    auto townHall = [] { NC::Notify(NC::LampOfFour); };
    const std::vector<std::string> told = {"trackingAFEvent Build_TownhallLv4_Completion userid:1001"};
    EXPECT_EQ(reportsOf(AnyOther, townHall), told);
    EXPECT_EQ(reportsOf(AnyOther, townHall), Nothing);
    UserLocalData::Instance()->ClearData();  // the game does this before the next login
    EXPECT_EQ(reportsOf(AnyOther, townHall), Nothing);
    EXPECT_EQ(reportsOf(AnyOther, [] { NC::Notify(NC::WeekSignedIn); }).size(), 1u);
    player->SetUserId(1002);
    UserLocalData::Instance()->ClearData();
    EXPECT_EQ(reportsOf(AnyOther, townHall).size(), 1u);
}

TEST_F(MarketingTest, new_offers_update_their_screens) {
    static int refreshed;  // static, since listeners can't be removed
    offersChanged.listen([](bool) { ++refreshed; });
    refreshed = 0;
    OnPlacementContentStatus(0);  // a video is neither loading nor missing
    EXPECT_EQ(refreshed, 1);
    EXPECT_FALSE(IsTapJoyPlacementContentVideoOfferOpen());
    EXPECT_FALSE(IsHeroPropWebShowOpen());
}

}  // namespace
