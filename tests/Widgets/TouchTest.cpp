// Touches on canvases, buttons and boxes.
#include "Classes/Widgets/D_Button.h"
#include "Classes/Widgets/D_CheckBox.h"
#include "Classes/Widgets/D_Slider.h"
#include "WidgetTest.h"
#include "engine/views/Slider.h"

using namespace engine;

namespace {

class TouchTest : public WidgetTest {
protected:
    D_Canvas* canvas(D_Frame* frame, const char* name, Rect place = {100, 100, 200, 100}) {
        auto* canvas = makeControl<D_Canvas>(place.size.width, place.size.height);
        canvas->setPosition(place.origin);
        canvas->SetTouchEnable(true);
        frame->Append(canvas, name);
        return canvas;
    }
};

}  // namespace

TEST_F(TouchTest, a_canvas_distinguishes_taps_from_swipes) {
    D_Canvas* target = canvas(empty(), "Target");
    Events events;
    events.listen(target);
    Point from{190, 150};
    struct {
        Point to;
        std::vector<int> kinds;
    } cases[] = {
        {from, {EvtTouchDown, EvtClick}},
        {{240, 150}, {EvtTouchDown, EvtMovedRight, EvtClick}},
        {{145, 150}, {EvtTouchDown, EvtMovedLeft, EvtClick}},
        {{190, 300}, {EvtTouchDown, EvtMovedOut, EvtReleasedOutside}},
    };
    for (const auto& c : cases) {
        events.seen.clear();
        down(from);
        EXPECT_FLOAT_EQ(target->getScaleX(), 0.85f);
        if (c.to != from) move(c.to);
        up(c.to);
        EXPECT_FLOAT_EQ(target->getScaleX(), 1);
        EXPECT_EQ(events.seen, c.kinds);
    }
}

TEST_F(TouchTest, after_a_swipe_only_the_first_click_handler_runs) {
    D_Canvas* target = canvas(empty(), "Target");
    Events first, second;
    target->AppendEvent(EvtMovedRight, bind(&first, [](D_Control*) {}));
    for (Events* events : {&first, &second})
        target->AppendEvent(EvtClick,
                            bind(events, [events](D_Control*) { events->seen.push_back(EvtClick); }));
    drag({150, 150}, {210, 150}, 2);
    EXPECT_EQ(first.count(EvtClick), 1);
    EXPECT_EQ(second.count(EvtClick), 0);
    tap({150, 150});
    EXPECT_EQ(second.count(EvtClick), 1);
}

TEST_F(TouchTest, a_held_canvas_repeats_its_event_until_it_is_hidden) {
    D_Canvas* target = canvas(empty(), "Target");
    Events events;
    events.listen(target);
    down({150, 150});
    frames(30);
    EXPECT_NEAR(events.count(EvtHeld), 6, 1);
    target->setVisible(false);
    EXPECT_EQ(events.count(EvtReleasedOutside), 1);
    int beats = events.count(EvtHeld);
    frames(30);
    up({150, 150});
    EXPECT_EQ(events.count(EvtHeld), beats);
    EXPECT_EQ(events.count(EvtReleasedOutside), 1);
    target->setVisible(true);
    EXPECT_FLOAT_EQ(target->getScaleX(), 1);
}

TEST_F(TouchTest, a_held_cell_keeps_its_rhythm_when_its_handler_is_replaced) {
    D_Canvas* cell = canvas(empty(), "Cell");
    Events screen;
    int taken = 0;
    std::function<void()> refresh = [&] {
        cell->RemoveAllEvent();
        cell->AppendEvent(EvtHeld, bind(&screen, [&](D_Control*) { ++taken, refresh(); }));
    };
    refresh();
    down({150, 150});
    frames(30);
    EXPECT_NEAR(taken, 6, 1);
    // After its handlers were removed, the cell doesn't repeat any more, even if it gets new ones.
    cell->RemoveAllEvent();
    up({150, 150});
    refresh();
    frames(30);
    EXPECT_NEAR(taken, 6, 1);
}

TEST_F(TouchTest, the_control_in_front_gets_the_touch) {
    D_Frame* frame = empty();
    D_Canvas* below = canvas(frame, "Below");
    auto* button = makeControl<D_Button>(100.f, 50.f, "Go");
    button->SetTouchEnable(true);
    below->Append(button, "Button");
    Events canvasEvents, buttonEvents;
    canvasEvents.listen(below);
    buttonEvents.listen(button);
    tap(middle(button));
    EXPECT_EQ(buttonEvents.count(EvtClick), 1);
    EXPECT_EQ(canvasEvents.count(EvtClick), 0);

    // A disabled button ignores touches.
    button->SetEnabled(false);
    tap(middle(button));
    EXPECT_EQ(buttonEvents.count(EvtClick), 1);
    EXPECT_TRUE(button->IsEnabled());

    std::unique_ptr<D_Frame> front(D_UI::Instance()->CreateFrame("Front", 1024, 768));
    front->SetEvtPriority(-1);
    Events frontEvents;
    frontEvents.listen(canvas(front.get(), "Target"));
    front->SetVisible(true);
    canvasEvents.seen.clear();
    below->setVisible(false);
    below->setVisible(true);
    tap({250, 180});
    EXPECT_EQ(frontEvents.count(EvtClick), 1);
    EXPECT_EQ(canvasEvents.count(EvtClick), 0);
}

TEST_F(TouchTest, a_handler_may_close_its_screen_and_delete_the_control) {
    struct Closer : Ref {
        std::unique_ptr<D_Frame>* frame;
        int calls = 0;
        void close(D_Control* control) {
            ++calls;
            control->GetCanvas()->RemoveControl(control);
            frame->reset();
        }
        void later(D_Control*) { ++calls; }
    } closer;
    closer.frame = &m_frame;
    for (int kind : {EvtTouchDown, EvtClick}) {
        D_Canvas* target = canvas(empty(), "Target");
        closer.calls = 0;
        target->AppendEvent(kind, &closer, &Closer::close);
        target->AppendEvent(kind, &closer, &Closer::close);
        target->AppendEvent(kind, &closer, &Closer::later);
        tap({150, 150});
        EXPECT_EQ(closer.calls, 1);
        frames(30);  // otherwise the next tap would be the second one of a double tap
    }
}

TEST_F(TouchTest, a_double_tap_reaches_only_one_button_and_toggles_it_once) {
    D_Frame* frame = empty();
    D_Canvas *card = canvas(frame, "Card"), *button = canvas(frame, "Button", {150, 120, 100, 60});
    Events onCard, onButton;
    onCard.listen(card);
    onButton.listen(button);
    const auto tapQuickly = [&](int taps) {
        frames(30);
        onCard.seen.clear();
        onButton.seen.clear();
        for (; taps > 0; --taps) {
            tap({200, 150});
            frames(5);
        }
    };
    tapQuickly(2);
    EXPECT_EQ(onButton.count(EvtClick), 2);
    button->SetToggle(true);
    tapQuickly(3);
    EXPECT_EQ(onButton.count(EvtClick), 1);
    // If the button is disabled by the first tap, the second one doesn't reach the card below it.
    button->SetToggle(false);
    button->AppendEvent(EvtClick, bind(&onButton, [=](D_Control*) { button->SetTouchEnable(false); }));
    tapQuickly(2);
    EXPECT_EQ(onButton.count(EvtClick), 1);
    EXPECT_EQ(onCard.count(EvtClick), 0);
}

// Buttons with prices appear at the place of a tap, and beside it.
struct PriceTest : TouchTest {
    PriceTest() {
        paidUnder.listen(under);
        paidBeside.listen(beside);
        for (D_Canvas* price : {under, beside}) price->SetFinal(true);
        opener->AppendEvent(EvtClick, bind(&screen, [this](D_Control*) { show(true); }));
        show(false);
        frames(60);
    }
    void show(bool on) {
        for (D_Canvas* price : {under, beside}) price->setVisible(on);
    }

    D_Frame* frame = empty();
    D_Canvas *opener = canvas(frame, "Opener"), *under = canvas(frame, "Under"),
             *beside = canvas(frame, "Beside", {500, 100, 200, 100});
    Events paidUnder, paidBeside, screen;
};

TEST_F(PriceTest, a_price_button_that_appears_ignores_taps_until_the_player_pauses) {
    for (int between : {7, 12, 16}) {  // 0.3 to 0.6 seconds
        SCOPED_TRACE(between);
        show(false);
        frames(60);
        paidUnder.seen.clear();
        for (int taps = 0; taps < 10; ++taps) {
            tap({200, 150});
            frames(between);
        }
        EXPECT_EQ(paidUnder.count(EvtClick), 0);
        frames(30);
        // After a pause every tap counts.
        for (int taps = 1; taps <= 3; ++taps) {
            tap({200, 150});
            frames(between);
            EXPECT_EQ(paidUnder.count(EvtClick), taps);
        }
    }
}

TEST_F(PriceTest, a_price_button_that_appears_elsewhere_can_be_tapped_at_once) {
    tap({200, 150});
    for (int taps = 1; taps <= 4; ++taps) {
        tap({600, 150});
        EXPECT_EQ(paidBeside.count(EvtClick), taps);
        frames(7);
    }
}

TEST_F(PriceTest, a_price_button_that_appears_during_quick_taps_ignores_them) {
    for (float x : {800.f, 800.f, 700.f, 900.f, 600.f}) {
        if (x == 700) show(true);
        tap({x, x == 600 ? 150.f : 600.f});
        frames(7);
    }
    EXPECT_EQ(paidBeside.count(EvtClick), 0);
}

TEST_F(PriceTest, a_price_button_that_appears_just_before_quick_taps_ignores_them) {
    show(true);
    frames(3);
    for (int taps = 0; taps < 3; ++taps) {
        tap({600, 150});
        frames(12);
    }
    EXPECT_EQ(paidBeside.count(EvtClick), 0);
}

TEST_F(PriceTest, a_price_button_can_be_tapped_soon_after_scrolling) {
    drag({200, 250}, {200, 150});
    show(true);
    frames(12);
    tap({200, 150});
    EXPECT_EQ(paidUnder.count(EvtClick), 1);
}

TEST_F(TouchTest, touches_need_a_visible_enabled_and_allowed_target) {
    D_Frame* frame = empty();
    D_Canvas* panel = canvas(frame, "Panel");
    panel->SetTouchEnable(false);
    auto* target = makeControl<D_Canvas>(100.f, 50.f);
    target->setPosition(180, 20);  // the last 80 units are outside of the panel
    target->SetTouchEnable(true);
    panel->Append(target, "Target");
    Events events;
    events.listen(target);
    auto taps = [&](Point at) {
        events.seen.clear();
        tap(at);
        return events.count(EvtClick) == 1;
    };
    Point inside{290, 145}, outside{340, 145};
    EXPECT_TRUE(taps(inside));
    EXPECT_FALSE(taps(outside));
    target->SetClipToAncestors(false);
    EXPECT_TRUE(taps(outside));
    target->setRectTouch({0, 0, 20, 50});
    EXPECT_FALSE(taps(outside));
    target->setRectTouch({0, 0, 0, 50});
    EXPECT_TRUE(taps(outside));
    bool allowed = false;
    target->SetEventCheck(bind(&events, [&](D_Control*) { return allowed; }));
    EXPECT_FALSE(taps(inside));
    allowed = true;
    EXPECT_TRUE(taps(inside));
    frame->SetEnabled(false);
    EXPECT_FALSE(taps(inside));
}

TEST_F(TouchTest, a_tap_beside_a_small_control_still_hits_it) {
    D_Frame* frame = empty();
    Events card, small, large, grey;
    D_Canvas* ground = canvas(frame, "Card", {100, 100, 400, 400});
    card.listen(ground);
    const auto add = [&](const char* name, Rect place, Events& events) {
        auto* control = makeControl<D_Canvas>(place.size.width, place.size.height);
        control->setPosition(place.origin);
        control->SetTouchEnable(true);
        ground->Append(control, name);
        events.listen(control);
        return control;
    };
    add("Small", {200, 200, 40, 40}, small);
    add("Large", {260, 170, 100, 100}, large);
    frames();
    const auto tapped = [&](Point at) {
        for (Events* events : {&card, &small, &large, &grey}) events->seen.clear();
        tap(at);
        frames(20);  // or it would be a double tap
        return small.count(EvtClick)   ? "small"
               : large.count(EvtClick) ? "large"
               : card.count(EvtClick)  ? "card"
               : grey.count(EvtClick)  ? "grey"
                                       : "";
    };
    EXPECT_STREQ(tapped({320, 320}), "small");
    EXPECT_STREQ(tapped({285, 320}), "small");
    EXPECT_STREQ(tapped({275, 320}), "card") << "a thumb reaches 41 from the middle";
    EXPECT_STREQ(tapped({345, 320}), "small");
    EXPECT_STREQ(tapped({355, 320}), "card") << "closer to the large one";
    EXPECT_STREQ(tapped({362, 320}), "large");
    // A tap on a disabled control doesn't hit the small one beside it.
    add("Grey", {150, 200, 46, 40}, grey)->SetTouchEnable(false);
    frames();
    EXPECT_STREQ(tapped({290, 320}), "card");
    EXPECT_STREQ(tapped({299, 320}), "small");
    // A panel without a handler still covers what is behind it.
    canvas(frame, "Panel", {240, 300, 55, 40});
    frames();
    EXPECT_STREQ(tapped({290, 320}), "");
}

TEST_F(TouchTest, a_thumb_that_rolls_over_the_edge_of_a_control_still_taps_it) {
    D_Canvas* target = canvas(empty(), "Target");
    Events events;
    events.listen(target);
    for (const auto& [to, clicks] : {std::pair{Point{150, 210}, 1}, {Point{150, 216}, 0}}) {
        events.seen.clear();
        drag({150, 198}, to, 2);
        EXPECT_EQ(events.count(EvtClick), clicks) << to.y;
        frames(20);  // or it would be a double tap
    }
}

TEST_F(TouchTest, a_touch_that_the_system_cancels_releases_its_control) {
    D_Canvas* target = canvas(empty(), "Target");
    Events events;
    events.listen(target);
    down({150, 150});
    hostTouch(TouchDispatcher::Cancelled, 0, 150, m_height - 150.f);
    frames();
    EXPECT_FLOAT_EQ(target->getScaleX(), 1);
    EXPECT_EQ(events.count(EvtReleasedOutside), 1);
    EXPECT_EQ(events.count(EvtClick), 0);
}

TEST_F(TouchTest, a_check_box_toggles_with_each_tap_and_its_copies_start_unchecked) {
    auto* box = makeControl<D_CheckBox>(50.f, 50.f);
    box->SetTouchEnable(true);
    box->SetFiller(ImgFile, "ui/base/coin.png", 30, 30);
    empty()->Append(box, "Box");
    tap({25, 25});
    EXPECT_TRUE(box->IsChecked());
    auto* copy = static_cast<D_CheckBox*>(box->Clone());
    EXPECT_FALSE(copy->IsChecked());
    EXPECT_EQ(copy->GetFillerWidth(), 30);
    tap({25, 25});
    EXPECT_FALSE(box->IsChecked());
}

TEST_F(TouchTest, a_slider_follows_the_finger_to_its_ends) {
    auto* control = makeControl<D_Slider>();
    control->setPosition(100, 100);
    empty()->Append(control, "Slider");
    frames();
    const float width = control->getContentSize().width, y = 100 + control->getContentSize().height / 2;
    down({100 + width / 2, y});
    EXPECT_NEAR(control->slider()->getValue(), 2.5, 0.1);
    move({100 + width * 2, y});
    EXPECT_FLOAT_EQ(control->slider()->getValue(), 5);
    move({10, y});
    up({10, y});
    EXPECT_FLOAT_EQ(control->slider()->getValue(), 0);
}
