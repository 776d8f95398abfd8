// What the game reports to analytics services, and its video offers.
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "tests/support/GameTest.h"

namespace {

// Editions of the game, by the number of their product. Events.cpp lists which events each of them reports.
constexpr uint32_t TellsOfPurchases = 4071383305;  // reports only purchases and spent sparks to FB
constexpr uint32_t TellsAll = 4071183305;          // reports all events to FB
constexpr uint32_t TellsOfNoPurchases = 4070913314;
constexpr uint32_t AnyOther = 7;  // reports only to AF

struct MarketingTest : GameTest {
    struct Phone : engine::JavaHost {
        std::vector<std::string> events;
        std::optional<engine::JavaValue> call(const char*, const char* method, const char*,
                                              const std::vector<engine::JavaValue>& arguments) override {
            if (std::string(method).starts_with("tracking")) {
                std::string event = method;
                for (const auto& a : arguments) {
                    if (auto i = std::get_if<int>(&a)) event += ' ' + std::to_string(*i);
                    if (auto text = std::get_if<std::string>(&a)) event += ' ' + *text;
                }
                events.push_back(event);
            }
            return engine::JavaValue();
        }
    } phone;

    MarketingTest() {
        engine::setJavaHost(&phone);
        player->SetUserId(1001);
        UserLocalData::Instance()->ClearData();
    }
    std::vector<std::string> after(uint32_t product, const std::function<void()>& happens) {
        g_GameID = product;
        phone.events.clear();
        happens();
        return phone.events;
    }
};

TEST_F(MarketingTest, each_edition_reports_only_its_own_events) {
    const std::string
        fb = "trackingFBEvent 4 fb_num_items:2&fb_currency:USD",
        af = "trackingAFEvent af_purchase userid:1001&af_revenue:4.99&af_quantify:2&af_currency:USD";
    auto purchase = [] { NC::Notify(NC::Purchased, 4.99f, 2); };
    auto power = [] { NC::Notify(NC::PowerRaised, std::string("fb_level:3")); };
    EXPECT_EQ(after(TellsOfPurchases, purchase), (std::vector{fb, af}));
    EXPECT_EQ(after(TellsOfPurchases, power), (std::vector<std::string>{}));
    EXPECT_EQ(after(TellsAll, power), (std::vector<std::string>{"trackingFBEvent 1 fb_level:3"}));
    EXPECT_EQ(after(TellsOfNoPurchases, purchase), (std::vector<std::string>{}));
    EXPECT_EQ(after(AnyOther, purchase), (std::vector{af}));
}

TEST_F(MarketingTest, progress_is_reported_once_for_each_player) {
    auto townHall = [] { NC::Notify(NC::LampOfFour); };
    const std::vector<std::string> told = {"trackingAFEvent Build_TownhallLv4_Completion userid:1001"};
    EXPECT_EQ(after(AnyOther, townHall), told);
    EXPECT_EQ(after(AnyOther, townHall), (std::vector<std::string>{}));
    UserLocalData::Instance()->ClearData();  // the next login
    EXPECT_EQ(after(AnyOther, townHall), (std::vector<std::string>{}));
    EXPECT_EQ(after(AnyOther, [] { NC::Notify(NC::WeekSignedIn); }).size(), 1u);
    player->SetUserId(1002);
    UserLocalData::Instance()->ClearData();
    EXPECT_EQ(after(AnyOther, townHall).size(), 1u);
}

TEST_F(MarketingTest, new_offers_update_their_screens) {
    static int refreshed;  // static, since listeners can't be removed
    offersChanged.listen([](bool) { ++refreshed; });
    refreshed = 0;
    OnPlacementContentStatus(0);
    EXPECT_EQ(refreshed, 1);
    EXPECT_FALSE(IsTapJoyPlacementContentVideoOfferOpen());
    EXPECT_FALSE(IsHeroPropWebShowOpen());
}

}  // namespace
