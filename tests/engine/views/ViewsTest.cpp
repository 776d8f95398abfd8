// Scrolling and pressing.
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/views/Button.h"
#include "engine/views/ScrollView.h"
#include "tests/support/Assets.h"
#include "tests/support/EngineTest.h"

namespace {

using namespace engine;

struct Listener : Ref, ScrollViewDelegate {
    std::function<void(ScrollView*)> scrolled, zoomed;
    int scrolls = 0, zooms = 0;
    void scrollViewDidScroll(ScrollView* view) override {
        ++scrolls;
        if (scrolled) scrolled(view);
    }
    void scrollViewDidZoom(ScrollView* view) override {
        ++zooms;
        if (zoomed) zoomed(view);
    }
};

struct ViewsTest : ShippedFonts, EngineTest {
    Ptr<ScrollView> view = ScrollView::create({200, 200});
    Listener listener;

    static constexpr Point top{0, 200 - 1000};  // the offset that shows the top of the content

    ViewsTest() {
        view->setContentSize({200, 1000});
        view->setDelegate(&listener);
        scene->addChild(view);
    }
    // The finger stays down.
    void drag(Point from, Point to, int id = 0) {
        touch(Down, from.x, from.y, id);
        for (int i = 1; i <= 5; ++i) {
            const Point at = from + (to - from) * (float(i) / 5);
            touch(Moved, at.x, at.y, id);
        }
    }
};

TEST_F(ViewsTest, a_drag_that_begins_on_a_button_scrolls_and_is_no_click) {
    Button* button = Button::create("", "Arial", 10);
    button->setPreferredSize({100, 100});
    button->setPosition(100, 100);
    int clicks = 0, presses = 0;
    button->onTouchDown(bind(button, [&](Node*) { ++presses; }));
    button->onTouchUpInside(bind(button, [&](Node*) { ++clicks; }));
    view->getContainer()->addChild(button);
    tap(100, 100);
    EXPECT_EQ(clicks, 1);

    drag({100, 100}, {100, 60});
    EXPECT_LT(view->getContentOffset().y, -20);
    EXPECT_EQ(presses, 2);
    touch(Up, 100, 60);
    EXPECT_EQ(clicks, 1);
    frame(0.1f, 100);  // until it has stopped, within its limits
    EXPECT_GE(view->getContentOffset().y, view->minOffset().y);
}

TEST_F(ViewsTest, the_mouse_wheel_scrolls_only_the_view_in_front) {
    const auto turn = [this](float notches) {
        // The wheel's position is counted from the top left.
        hostWheel(100, Director::winSize().height - 100, notches);
        frame();
        return view->getContentOffset().y;
    };
    view->setContentOffset(top);
    const float once = turn(-1);
    EXPECT_GT(once, top.y);
    EXPECT_GT(turn(-2), once);
    EXPECT_EQ(turn(100), top.y);
    Button* cover = Button::create("", "Arial", 10);
    cover->setPreferredSize({300, 300});
    cover->setPosition(100, 100);
    scene->addChild(cover);
    EXPECT_EQ(turn(-1), top.y);
}

TEST_F(ViewsTest, a_view_keeps_scrolling_after_a_flick_unless_the_finger_rested_first) {
    for (bool rests : {false, true}) {
        view->setContentOffset({0, -700});
        constexpr float step = 10;  // units that the finger moves in each frame
        touch(Down, 100, 50);
        for (float y = 50 + step; y <= 100; y += step) {
            frame();
            touch(Moved, 100, y);
        }
        if (rests) frame(1 / 30.f, 6);
        touch(Up, 100, 100);
        const float before = view->getContentOffset().y;
        frame();
        EXPECT_NEAR(view->getContentOffset().y - before, rests ? 0 : step, 1);
        frame(1 / 30.f, 90);
        EXPECT_EQ(view->getContentOffset().y > before + 50, !rests);
    }
}

TEST_F(ViewsTest, a_view_that_moves_by_itself_slows_down_before_it_stops) {
    view->setContentOffset(top);
    view->moveContentOffset({0, -300}, 1);
    float last = top.y, lastStep = 500;
    for (int i = 0; i < 10; ++i) {
        frame(0.1f);
        const float now = view->getContentOffset().y, step = now - last;
        EXPECT_LT(step, lastStep);
        last = now;
        lastStep = step;
    }
    EXPECT_EQ(last, -300);
    EXPECT_LT(lastStep, 10);
}

TEST_F(ViewsTest, short_content_stays_at_the_top_unless_it_bounces) {
    view->setContentSize({200, 50});
    view->setContentOffset({});
    EXPECT_EQ(view->getContentOffset(), Point());
    view->setBounce(false);
    view->setContentOffset({});
    EXPECT_EQ(view->getContentOffset(), (Point{0, 150}));
}

TEST_F(ViewsTest, listeners_are_told_of_every_scroll_or_zoom) {
    view->setContentOffset({0, -100});
    view->setContentOffset({0, -100});
    view->setZoomScale(1);
    EXPECT_EQ(listener.scrolls, 2);
    EXPECT_EQ(listener.zooms, 1);
}

TEST_F(ViewsTest, listeners_may_correct_a_scroll_or_zoom) {
    listener.scrolled = [](ScrollView* v) {
        v->setContentOffset({0, std::max(-50.f, v->getContentOffset().y)});
    };
    view->setContentOffset({0, -300});
    EXPECT_EQ(view->getContentOffset().y, -50);
    constexpr bool animated = true;
    view->setContentOffset({0, -300}, animated);
    frame(0.05f, 10);
    EXPECT_EQ(view->getContentOffset().y, -50);

    view->setMaxScale(4);
    listener.zoomed = [](ScrollView* v) { v->setZoomScale(2); };
    view->setZoomScale(3);
    EXPECT_EQ(view->getZoomScale(), 2);
}

TEST_F(ViewsTest, a_listener_may_delete_the_view_that_calls_it) {
    listener.scrolled = [&](ScrollView* v) {
        v->remove();
        view = nullptr;
        emptyPool();
    };
    view->setContentOffset({});
    EXPECT_FALSE(view);
}

TEST_F(ViewsTest, a_pinch_zooms_around_the_middle_between_the_fingers) {
    view->setMaxScale(4);
    view->setContentOffset({0, -400});
    touch(Down, 80, 100, 0);
    touch(Down, 120, 100, 1);
    const Point middle = view->getContainer()->toLocal({100, 100});
    for (float way = 1; way <= 20; ++way) {  // the distance of the fingers grows from 40 units to 80
        touch(Moved, 80 - way, 100, 0);
        touch(Moved, 120 + way, 100, 1);
    }
    EXPECT_NEAR(view->getZoomScale(), 2, 1e-3);
    const Point now = view->getContainer()->toWorld(middle);
    EXPECT_NEAR(now.x, 100, 1);
    EXPECT_NEAR(now.y, 100, 0.01);
}

TEST_F(ViewsTest, content_that_meets_an_edge_glides_on_along_it) {
    view->setBounce(false);
    view->setContentSize({1000, 1000});
    view->setContentOffset({-400, -10});
    touch(Down, 50, 50);
    for (float way = 10; way <= 60; way += 10) {
        frame();
        touch(Moved, 50 + way, 50 + way);
    }
    touch(Up, 110, 110);
    const Point before = view->getContentOffset();
    EXPECT_EQ(before.y, 0);
    frame(1 / 30.f, 10);
    EXPECT_GT(view->getContentOffset().x, before.x + 50);
}

TEST_F(ViewsTest, a_slow_drag_begins_without_a_jump) {
    view->setContentOffset({0, -400});
    constexpr float step = 2;
    touch(Down, 100, 50);
    float last = -400;
    for (float y = 50 + step; y <= 100; y += step) {
        touch(Moved, 100, y);
        const float now = view->getContentOffset().y;
        EXPECT_LE(now - last, step);
        last = now;
    }
    EXPECT_GT(last, -400 + 25);
}

TEST_F(ViewsTest, content_stays_under_both_fingers_of_a_pinch) {
    view->setMaxScale(4);
    view->setContentOffset({0, -400});
    Point fingers[] = {{50, 100}, {90, 100}}, held[2];
    for (int i : {0, 1}) {
        touch(Down, fingers[i].x, fingers[i].y, i);
        held[i] = view->getContainer()->toLocal(fingers[i]);
    }
    // Only the second finger moves away; then both move down.
    for (const Point& step : {Point{2, 0}, Point{0, -2}})
        for (int frames = 0; frames < 20; ++frames)
            for (int i : {0, 1}) {
                if (i == 0 && step.y == 0) continue;
                fingers[i] = fingers[i] + step;
                touch(Moved, fingers[i].x, fingers[i].y, i);
            }
    for (int i : {0, 1}) EXPECT_LT((view->getContainer()->toWorld(held[i]) - fingers[i]).length(), 0.1f) << i;
}

TEST_F(ViewsTest, a_view_forgets_its_touches_when_it_is_disabled) {
    drag({100, 100}, {100, 60});
    view->setTouchEnabled(false);
    touch(Up, 100, 60);
    view->setTouchEnabled(true);
    const float before = view->getContentOffset().y;
    drag({100, 100}, {100, 60});  // one finger: a drag, no pinch
    EXPECT_LT(view->getContentOffset().y, before - 20);
}

TEST_F(ViewsTest, a_pressed_button_grows_and_comes_back_to_its_own_size) {
    constexpr float ownScale = 0.5f, pressedScale = ownScale * 1.1f;
    Ptr<Button> button = Button::create("Go", "Arial", 20);
    button->setPreferredSize({100, 100});
    button->setPosition(500, 500);
    button->setScale(ownScale);
    scene->addChild(button);
    const auto press = [&] {
        touch(Down, 500, 500);
        frame(0.1f, 2);
        EXPECT_NEAR(button->getScale(), pressedScale, 1e-5);
    };
    press();
    touch(Up, 500, 500);
    press();  // while the button still shrinks
    touch(Up, 500, 500);
    frame(0.1f, 2);
    EXPECT_NEAR(button->getScale(), ownScale, 1e-5);
    press();
    button->remove();
    EXPECT_NEAR(button->getScale(), ownScale, 1e-5);
}

}  // namespace
