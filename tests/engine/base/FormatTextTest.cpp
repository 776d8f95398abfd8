// Texts with placeholders, as translators write them, also wrong ones.
#include "engine/base/FormatText.h"

namespace {

using engine::formatText;

TEST(FormatText, formats_valid_templates_like_printf) {
    EXPECT_EQ(formatText("%s has %d of %u (%d%%)", "Tilda", -3, 7u, 40), "Tilda has -3 of 7 (40%)");
    EXPECT_EQ(formatText("%02d:%02d|%5s|%-4d|%.2f|%lld|%x", 5, 12, "ab", 7, 0.125, 1LL << 40, 255),
              "05:12|   ab|7   |0.12|1099511627776|ff");
    EXPECT_EQ(formatText("%03d", -5), "-05");
}

TEST(FormatText, accepts_invalid_templates_and_missing_values) {
    EXPECT_EQ(formatText("%s %d %n %s"), "  %n ");
    EXPECT_EQ(formatText("%d and %s", "text", 5), "text and 5");
    EXPECT_EQ(formatText("100% sure", 1), "100% sure");
    EXPECT_EQ(formatText("%"), "%");
    EXPECT_EQ(formatText("%s", "a%sb", 3), "a%sb");
    EXPECT_EQ(formatText("%999999999999d", 1).size(), 255u);
    EXPECT_EQ(formatText("%s", static_cast<const char*>(nullptr)), "");
}

TEST(FormatText, supports_the_order_and_plural_forms_of_a_translation) {
    EXPECT_EQ(formatText("%2$s beat %1$s by %3$02d", "Marta", "Tilda", 5), "Tilda beat Marta by 05");
    EXPECT_EQ(formatText("%2$s, %s", "Marta", "Tilda"), "Tilda, Marta");
    const char* days = "{one day|%d days} and %d {coin|coins}";
    EXPECT_EQ(formatText(days, 1, 2), "one day and 2 coins");
    EXPECT_EQ(formatText(days, 7, 1), "7 days and 1 coin");
    engine::setWordForm([](long long count) { return int(std::min(count, 3LL)); });
    EXPECT_EQ(formatText("%d {no|one|two|many}, %d {a|b}", 2, 9), "2 two, 9 b");
    engine::setWordForm(nullptr);
    EXPECT_EQ(formatText("{braces} stay, {open|"), "{braces} stay, {open|");
    EXPECT_EQ(engine::placeholdersOf("%2$s {one|%i} %%"), "ds");
}

TEST(FormatText, groups_the_digits_of_amounts_in_sentences) {
    engine::setThousandsSign(" ");
    EXPECT_EQ(formatText("You need %d {coin|coins}.", 1234567), "You need 1 234 567 coins.");
    EXPECT_EQ(formatText("{one hero|%d heroes} and %d", 1000, -999), "1 000 heroes and -999");
    // Numbers that are already texts also choose the plural; names don't.
    EXPECT_EQ(formatText("%d {coin|coins}, {one|%s} for %s {hero|heroes}", "12 575", "1", "3b"),
              "12 575 coins, one for 3b hero");
    EXPECT_EQ(formatText("map/%d/box%d.png for %s", 20103, 1000, "4711"), "map/20103/box1000.png for 4711");
    EXPECT_EQ(formatText("%d km in %d h", 1234.5, "0001"), "1234.5 km in 0001 h");
    engine::setThousandsSign("");
    EXPECT_EQ(formatText("You need %d coins.", 12000), "You need 12000 coins.");
}

}  // namespace
