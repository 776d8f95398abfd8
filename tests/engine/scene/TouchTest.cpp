// Which nodes get a touch, and in which order.
#include "engine/scene/Host.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Touch.h"
#include "tests/support/EngineTest.h"

namespace {

using namespace engine;

// What the buttons got, in order: 'a' when a touch of button a begins, 'A' when it ends, '-' when a touch is
// cancelled.
std::string heard;

// A button of 100 x 100 that logs its touches in `heard`, so one string shows who was reached and
// in which order. The letter is added before the hook runs and therefore appears even if the hook
// removes or cancels something.
struct Button : Node, TouchDelegate {
    char name;
    bool coversChildren = false;
    std::function<void()> began, ended;
    explicit Button(char n) : name(n) { setContentSize({100, 100}); }
    bool isTouchedBeforeContent() const override { return coversChildren; }
    bool touchBegan(Touch* touch) override {
        // Returning false declines the touch, and its end won't be reported to this button either.
        // With a scale of 0 no point is inside, so the button can't be hit.
        if (!Rect({}, getContentSize()).contains(toLocal(touch->getLocation()))) return false;
        heard += name;
        if (began) began();
        return true;
    }
    void touchEnded(Touch*) override {
        heard += char(toupper(name));
        if (ended) ended();
    }
    void touchCancelled(Touch*) override { heard += '-'; }
};

struct TouchTest : EngineTest {
    // The log is global and would otherwise still hold the letters of the previous test.
    TouchTest() { heard.clear(); }

    static constexpr bool Swallows = true, LetsPass = false;
    // Buttons start at the same corner and overlap, so a tap at (50, 50) could hit each of them.
    // The tree keeps the button alive after the pool gives up its reference.
    Button* add(char name, int priority, bool swallows, Node* parent = nullptr) {
        auto button = autoreleased(new Button(name));
        (parent ? parent : scene.get())->addChild(button);
        TouchDispatcher::add(button, priority, swallows);
        return button;
    }
    std::string tapped() {
        heard.clear();
        tap(50, 50);
        return heard;
    }
};

TEST_F(TouchTest, among_equal_priorities_the_node_in_front_gets_the_touch) {
    Button* a = add('a', -5, Swallows);
    Button* b = add('b', -5, Swallows);
    // b was added later and is drawn in front; it swallows the touch, so a hears nothing.
    EXPECT_EQ(tapped(), "bB");
    TouchDispatcher::remove(a);
    // Registering a again makes it the latest listener, but the order in the scene decides, not
    // that of registration.
    TouchDispatcher::add(a, -5, Swallows);
    EXPECT_EQ(tapped(), "bB");
    add('c', -5, Swallows, b);  // a child is in front of its parent
    EXPECT_EQ(tapped(), "cC");
    // Now b is asked before its own child c, though c is drawn in front of it.
    b->coversChildren = true;
    EXPECT_EQ(tapped(), "bB");
    // Hiding b hides its child c as well, so the touch falls through to a.
    b->setVisible(false);
    EXPECT_EQ(tapped(), "aA");
    a->setScale(0);
    EXPECT_EQ(tapped(), "");
}

TEST_F(TouchTest, touches_go_by_priority_until_a_listener_swallows_them) {
    // Lower numbers come first: a at -7 hears the touch and lets it pass, b at -5 keeps it, and c
    // never learns of it. The ends follow in the same order.
    add('a', -7, LetsPass);
    add('b', -5, Swallows);
    add('c', 0, Swallows);
    EXPECT_EQ(tapped(), "abAB");
}

TEST_F(TouchTest, a_button_may_remove_itself_when_it_is_clicked) {
    Button* a = add('a', 0, LetsPass);
    add('b', 1, LetsPass);
    // The node leaves the scene while the end of the touch is being delivered. b must still get
    // its own end, and the next tap must reach b alone, without a call to TouchDispatcher::remove.
    a->ended = [a] { a->remove(); };
    EXPECT_EQ(tapped(), "abAB");
    EXPECT_EQ(tapped(), "bB");
}

TEST_F(TouchTest, a_button_that_is_removed_during_a_touch_does_not_get_its_end) {
    Button* a = add('a', 0, Swallows);
    touch(Down, 50, 50);
    TouchDispatcher::remove(a);
    // A second removal must do no harm. The log ends up with neither 'A' nor '-', so taking out a
    // listener isn't reported to it as a cancellation.
    TouchDispatcher::remove(a);
    touch(Up, 50, 50);
    EXPECT_EQ(heard, "a");
}

TEST_F(TouchTest, a_button_that_another_one_removes_gets_no_touch) {
    Button *a = add('a', 0, LetsPass), *b = add('b', 1, LetsPass);
    TouchDispatcher::add(a, 0, LetsPass);  // a second registration counts once
    // b is removed after the touch has begun to go round but before its turn, so the dispatcher
    // must check that a listener is still registered before it calls it.
    a->began = [b] { TouchDispatcher::remove(b); };
    EXPECT_EQ(tapped(), "aA");
}

TEST_F(TouchTest, a_listener_that_another_one_removes_gets_no_key) {
    struct Listener : Ref, KeyDelegate {
        Listener* other = nullptr;
        int calls = 0;
        void keyBackClicked() override {
            ++calls;
            KeyDispatcher::remove(other);
        }
    } first, second;
    // The first listener takes the second one out during the same key press. `second` keeps a null
    // `other`, which doesn't matter as it must not be called.
    first.other = &second;
    for (Listener* listener : {&first, &second}) KeyDispatcher::add(listener);
    hostKey(KeyDispatcher::Back);
    frame();
    EXPECT_EQ(first.calls, 1);
    EXPECT_EQ(second.calls, 0);
}

TEST_F(TouchTest, touches_of_several_fingers_are_separate_and_can_be_cancelled) {
    add('a', 0, Swallows);
    touch(Down, 50, 50, 0);
    touch(Down, 50, 50, 1);
    touch(Up, 50, 50, 0);
    // The first finger has been lifted and got its 'A', so only the second is cancelled. Lifting
    // that finger later must add nothing to the log.
    TouchDispatcher::cancelAll();
    touch(Up, 50, 50, 1);
    EXPECT_EQ(heard, "aaA-");
}

TEST_F(TouchTest, a_button_may_cancel_all_touches_when_its_own_begins) {
    add('a', 0, LetsPass);
    // The cancellation comes while b is still answering that it takes the touch. a and b must both
    // get a '-', c must not be asked any more, and lifting the finger must not bring an end to
    // anyone.
    add('b', 1, LetsPass)->began = [] { TouchDispatcher::cancelAll(); };
    add('c', 2, LetsPass);
    EXPECT_EQ(tapped(), "ab--");
}

}  // namespace
