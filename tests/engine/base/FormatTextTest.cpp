#include "engine/base/FormatText.h"

namespace {

using engine::formatText;

TEST(FormatText, writes_like_printf_where_all_is_well) {
    EXPECT_EQ(formatText("%s has %d of %u (%d%%)", "Tilda", -3, 7u, 40), "Tilda has -3 of 7 (40%)");
    EXPECT_EQ(formatText("%02d:%02d|%5s|%-4d|%.2f|%lld|%x", 5, 12, "ab", 7, 0.125, 1LL << 40, 255),
              "05:12|   ab|7   |0.12|1099511627776|ff");
    EXPECT_EQ(formatText("%03d", -5), "-05");
}

TEST(FormatText, survives_every_template) {
    EXPECT_EQ(formatText("%s %d %n %s"), "  %n ");
    EXPECT_EQ(formatText("%d and %s", "text", 5), "text and 5");
    EXPECT_EQ(formatText("100% sure", 1), "100% sure");
    EXPECT_EQ(formatText("%"), "%");
    EXPECT_EQ(formatText("%s", "a%sb", 3), "a%sb");
    EXPECT_EQ(formatText("%999999999999d", 1).size(), 255u);
    EXPECT_EQ(formatText("%s", static_cast<const char*>(nullptr)), "");
}

}  // namespace
