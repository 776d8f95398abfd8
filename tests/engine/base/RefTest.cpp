// Lifetimes: reference counts, weak references, and callbacks of deleted objects.
#include "engine/base/Callback.h"
#include "engine/base/Ref.h"

using namespace engine;

namespace {

struct Screen : Ref {
    explicit Screen(int* alive = nullptr) : alive(alive) {
        if (alive) ++*alive;
    }
    ~Screen() override {
        if (alive) --*alive;
    }
    void tap(int times) { taps += times; }
    void close() { release(); }
    int answer() const { return 42; }
    int* alive;  // counts the screens that aren't deleted yet; null: not counted
    int taps = 0;
};

}  // namespace

TEST(Ref, lives_until_its_last_reference_is_released) {
    int alive = 0;
    Ptr<Screen> kept = autoreleased(new Screen(&alive));
    Weak<Screen> known(kept);
    Screen* dropped = autoreleased(new Screen(&alive));
    Weak<Screen> gone(dropped);
    EXPECT_EQ(alive, 2);

    emptyPool();
    EXPECT_EQ(alive, 1);
    EXPECT_EQ(gone.get(), nullptr);
    EXPECT_EQ(known.get(), kept.get());
    EXPECT_EQ(kept->retainCount(), 1);

    kept = nullptr;
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(known.get(), nullptr);
}

TEST(Callback, calls_its_member_unless_the_target_was_deleted) {
    auto* screen = new Screen;
    auto tap = bind(screen, &Screen::tap);
    auto answer = bind(screen, &Screen::answer);
    tap(3);
    EXPECT_EQ(screen->taps, 3);
    EXPECT_EQ(answer(), 42);

    screen->release();
    tap(1);
    EXPECT_EQ(answer(), 0);
    EXPECT_FALSE(tap);
    EXPECT_FALSE(Callback<void()>{});
}

TEST(Callback, equals_only_a_callback_with_the_same_target_and_member) {
    Screen a, b;
    EXPECT_EQ(bind(&a, &Screen::tap), bind(&a, &Screen::tap));
    EXPECT_FALSE(bind(&a, &Screen::tap) == bind(&b, &Screen::tap));
    EXPECT_FALSE(bind(&a, &Screen::close) == (bind(&a, [] {})));
    auto lambda = bind(&a, [](int) {});
    EXPECT_EQ(lambda, Callback<void(int)>(lambda));
    EXPECT_FALSE(lambda == bind(&a, [](int) {}));
}

TEST(Callback, may_destroy_its_own_target) {
    int alive = 0;
    auto* screen = new Screen(&alive);
    bind(screen, &Screen::close)();
    EXPECT_EQ(alive, 0);
}
