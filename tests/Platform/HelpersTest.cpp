// The small functions of Helpers.h: times, numbers, lists, addresses and dates.
#include <json/json.h>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/JsonValues.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "tests/support/GameTest.h"

namespace {

TEST_F(GameTest, durations_are_shown_in_days_hours_minutes_and_seconds) {
    login();
    EXPECT_EQ(FormateTime(3600, FormateSeconds), "1h00m00s");
    EXPECT_EQ(FormateTime(3601, FormateSeconds), "1h00m01s");
    EXPECT_EQ(FormateTime(90000, FormateHours), "1d1h");
    EXPECT_EQ(FormateTime(86400, FormateHours), "1d00h");
    constexpr bool roundUp = true;
    EXPECT_EQ(FormateTime(59, FormateMinutes, roundUp), "1m");
    EXPECT_EQ(FormateTime(60, FormateSeconds), "1m00s");
    EXPECT_EQ(FormateTime(0, FormateSeconds, roundUp), "");

    EXPECT_EQ(FormateTimeTrim(3661, 2), "1h1m");
    EXPECT_EQ(FormateTimeTrim(90061), "1d1h1m01s");
    EXPECT_EQ(FormateTimeTrim(59), "59s");
    EXPECT_EQ(FormateTimeTrim(60), "60s");
    EXPECT_EQ(FormateTimeTrim(-5), "00s");

    EXPECT_EQ(FormateDateTime(3725), "01:02:05");
    EXPECT_EQ(FormateDateTime(90061), "01:01:01");
    constexpr bool withDays = true;
    EXPECT_EQ(FormateDateTime(90061, withDays), "25:01:01");
}

TEST(Helpers, numbers_are_grouped_by_thousands) {
    EXPECT_EQ(FormatThousandsSeparator(-1234567, '.'), "-1.234.567");
    EXPECT_EQ(FormatThousandsSeparator(999, '.'), "999");
    EXPECT_EQ(FormatThousandsSeparator(-100, '.'), "-100");
    g_Lang = Language::Arabic;
    EXPECT_EQ(FormatThousandsSeparator(1000, '.'), "1,000");
    g_Lang = Language::NoneYet;
}

TEST(Helpers, versions_compare_as_numbers) {
    EXPECT_EQ(Version_StrToInt("2.3.5"), 2'300'500);
    EXPECT_EQ(Version_StrToInt("1.12.100"), 1'120'100);
    EXPECT_EQ(Version_StrToInt("10"), 10'000'000);
    EXPECT_EQ(Version_StrToInt("1.2.3.4"), Version_StrToInt("1.2.3"));
    EXPECT_EQ(Version_StrToInt(""), 0);
}

TEST(Helpers, lists_are_split_and_texts_replaced) {
    std::vector<std::string> pieces;
    SplitStdString("a;b;", ";", pieces);
    EXPECT_EQ(pieces, (std::vector<std::string>{"a", "b", ""}));
    SplitStdString("a;b", "", pieces);  // without a separator: one piece, not an endless loop
    EXPECT_EQ(pieces, (std::vector<std::string>{"a;b"}));

    EXPECT_EQ(Replace_all("aXbX", "X", "XX"), "aXXbXX");
    EXPECT_EQ(Replace_all("ab", "", "x"), "ab");

    std::vector<int32_t> numbers;
    CPublic::GetIntValue(numbers, "1,x,-3,,4");
    EXPECT_EQ(numbers, (std::vector<int32_t>{1, -3}));
    std::vector<int16_t> shorts;
    CPublic::GetShortValue(shorts, "7,65537");
    EXPECT_EQ(shorts, (std::vector<int16_t>{7, 1}));
}

TEST(Helpers, a_web_address_gets_each_parameter_once) {
    const char* cases[][2] = {
        {"a.php", "a.php?id=2"},
        {"a.php?x=1", "a.php?x=1&id=2"},
        {"a.php?x=1&", "a.php?x=1&id=2"},
        {"a.php?id=%s", "a.php?id=2"},
        {"a.php?id=7", "a.php?id=7"},
        {"a.php?uid=5", "a.php?uid=5&id=2"},
        {"a.php?uid=%s&id=%s", "a.php?uid=%s&id=2"},
    };
    for (auto [address, expected] : cases) EXPECT_EQ(UrlAddQueryParam(address, "id", "2"), expected);
}

TEST(Helpers, dates_are_read_as_universal_time) {
    int64_t time = 0;
    EXPECT_EQ(API_StringToTimeEX("2024-02-29 12:30:05", time), 0);
    EXPECT_EQ(time, 1709209805);
    EXPECT_EQ(API_StringToTimeEX("1970-1-2", time), 0);
    EXPECT_EQ(time, 86400);
    EXPECT_EQ(API_StringToTimeEX("2024/02/29", time), -1);
}

TEST(Helpers, json_values_of_a_wrong_type_become_defaults) {
    Json::Value value;
    ASSERT_TRUE(CreateJsonValue(R"({"id": "7", "name": 3, "ok": 5})", value));
    EXPECT_EQ(jsonInt(value, "id", -1), -1);
    EXPECT_EQ(jsonInt(value, "ok", -1), 5);
    EXPECT_EQ(jsonText(value, "name", "none"), "none");
    EXPECT_EQ(jsonText(value["ok"], "name"), "");
    EXPECT_FALSE(CreateJsonValue("", value));
    EXPECT_FALSE(CreateJsonValue("{", value));
    EXPECT_FALSE(CreateJsonValue(std::string(5000, '['), value));
}

TEST(Helpers, random_numbers_stay_within_empty_and_reversed_ranges) {
    EXPECT_EQ(randomBetweenInt(5, 5), 5);
    for (int i = 0; i < 50; ++i) {
        int n = randomBetweenInt(7, 5);
        EXPECT_TRUE(n == 5 || n == 6);
    }
}

TEST(Helpers, a_copy_fills_the_rest_of_a_field_with_zeros) {
    char field[4] = {'x', 'x', 'x', 'x'};
    QZ_Memcpy(field, "ab", 4, 2);
    EXPECT_EQ(std::string(field, 4), std::string("ab\0\0", 4));
    QZ_Memcpy(field, nullptr, 4, 2);
    QZ_Memcpy(field, "zz", 4, 0);
    EXPECT_EQ(field[0], 'a');
}

}  // namespace
