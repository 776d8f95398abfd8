// The event bus: its listeners, and the values that they get.
#include "Classes/Platform/base/CmdMgr.h"

namespace {

struct Screen {
    std::string heard;
    void moneyChanged(int amount) { heard += std::to_string(amount) + ';'; }
    void named(const std::string& name, float share) { heard += name + (share > 0.5f ? "+" : "-"); }
};

TEST(EventBus, calls_listeners_in_order_with_their_arguments) {
    static Screen a;
    NC::AddListener(100, &a, &Screen::moneyChanged);
    NC::AddListener(100, [] { a.heard += "fixed;"; });
    NC::Notify(100, 7);
    NC::Notify(101, 8);  // nobody listens
    EXPECT_EQ(a.heard, "7;fixed;");

    NC::AddListener(102, &a, &Screen::named);
    NC::Notify(102, std::string("x"), 0.75f);
    EXPECT_EQ(a.heard, "7;fixed;x+");
}

TEST(EventBus, a_wrong_argument_is_an_error) {
    static Screen a;
    NC::AddListener(110, &a, &Screen::moneyChanged);
    EXPECT_THROW(NC::Notify(110), NC::bad_any_cast);
    EXPECT_THROW(NC::Notify(110, 7u), NC::bad_any_cast);
    EXPECT_EQ(a.heard, "");
}

TEST(EventBus, listeners_may_send_events_and_add_listeners) {
    static Screen later, added;
    static int rounds = 0;
    NC::AddListener(121, [] {});
    NC::AddListener(120, [] {
        NC::Notify(121, 99);
        for (int i = 0; i < 20; ++i) NC::AddListener(120, &added, &Screen::moneyChanged);
        ++rounds;
    });
    NC::AddListener(120, &later, &Screen::moneyChanged);
    NC::Notify(120, 5);
    EXPECT_EQ(later.heard, "5;");
    EXPECT_EQ(added.heard, "");
    EXPECT_EQ(rounds, 1);
}

}  // namespace
