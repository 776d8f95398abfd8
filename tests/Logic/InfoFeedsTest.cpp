// Lists of products and activities that the publisher's web services send.
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Start/InfoFeeds.h"

namespace {

StaticDB* db() { return StaticDB::Instance(); }

TEST(InfoFeeds, products_are_read_whatever_the_types_of_their_values) {
    InfoFeeds feeds;
    feeds._completeShopInfo(R"([
        {"pc_id":"11","pc_name":"Sparks","pc_point":100,"pc_free_point":"5","pc_flag":"1",
         "pcc_price_usd":"0.99","pcc_price_cfg":"EUR:1.5|broken|GBP:2"},
        {"pc_id":12,"pc_name":"Bare"}, {"pc_name":"No id"}, {"pc_id":"13"}, 5, null])");
    const T_CashShopInfo* product = db()->GetCashShopInfo(11);
    ASSERT_TRUE(product);
    EXPECT_EQ(product->pc_point, 100u);
    EXPECT_EQ(product->pc_free_point, 5);
    EXPECT_FLOAT_EQ(product->Price, 0.99f);
    EXPECT_EQ(product->PriceByCurrency, (std::map<std::string, float>{{"EUR", 1.5f}, {"GBP", 2.f}}));
    EXPECT_TRUE(db()->GetCashShopInfo(12));
    EXPECT_FALSE(db()->GetCashShopInfo(0));
    EXPECT_FALSE(db()->GetCashShopInfo(13));

    for (const char* damaged : {"", "[{", "12"}) feeds._completeShopInfo(damaged);
    EXPECT_TRUE(db()->GetCashShopInfo(11));
}

TEST(InfoFeeds, start_times_of_activities_are_in_the_time_zone_of_their_feed) {
    const std::string entries =
        "<ActivityReport><array><Name>Fair</Name><starttime>2024-05-01 08:00:00</starttime>"
        "<endtime>never</endtime></array></ActivityReport>";
    const auto feed = [](const std::string& elements) { return "<a><b>" + elements + "</b></a>"; };
    // 08:00 is midnight in UTC if the time zone is 8, and an hour later in time zone 7.
    constexpr uint32_t midnight = 1714521600, hour = 3600;

    InfoFeeds feeds;
    const auto start = [] { return db()->GetActivityInfo(0)->starttime; };
    feeds._completeActivityInfo(feed("<timezone>8</timezone>" + entries));
    EXPECT_EQ(start(), midnight);
    EXPECT_EQ(db()->GetActivityInfo(0)->endtime, 0u);

    // A time zone after the entries counts for them, too, even if an earlier feed has named another one.
    feeds._completeActivityInfo(feed(entries + "<timezone>6</timezone><skew_timezone>1</skew_timezone>"));
    EXPECT_EQ(start(), midnight + hour);
    feeds._completeActivityInfo("<a><b>");  // this feed is cut off
    EXPECT_EQ(start(), midnight + hour);
}

TEST(InfoFeeds, an_events_page_without_dates_is_shown_in_each_time_zone) {
    InfoFeeds feeds;
    for (const std::string zone : {"-5", "0", "8"}) {
        feeds._completeActivityInfo("<a><b><isOpen>1</isOpen><timezone>" + zone + "</timezone></b></a>");
        EXPECT_TRUE(feeds.TakeEventPage()) << zone;
        EXPECT_FALSE(feeds.TakeEventPage()) << "only once";
    }
}

TEST(InfoFeeds, extended_activities_have_contents_and_buttons) {
    InfoFeeds feeds;
    feeds._completeActivityInfoEx(
        "<a><b><ActivityReport><array><Name>Fair</Name><ActivityDetail>"
        "<array><DetailContent>Come</DetailContent></array>"
        "<array><Type>2</Type><DetailContent>1:2:3,4:5,6:7:8</DetailContent></array></ActivityDetail>"
        "<ActivityButton><array><ButtonName>Go</ButtonName><ButtonType>1</ButtonType></array></"
        "ActivityButton>"
        "</array></ActivityReport></b></a>");
    const T_ActivityInfoEx* activity = db()->GetActivityInfoEx(0);
    ASSERT_TRUE(activity && activity->Details.size() == 2 && activity->Buttons.size() == 1);
    EXPECT_EQ(activity->Details[0].DetailContent, "Come");
    EXPECT_EQ(activity->Details[1].Icons.size(), 2u);  // "4:5" has no amount
    EXPECT_EQ(activity->Details[1].Icons[1].amount, 8);
    EXPECT_EQ(activity->Buttons[0].ButtonName, "Go");
}

}  // namespace
