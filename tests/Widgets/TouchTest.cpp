// Touches on canvases, buttons, check boxes and sliders.
#include "Classes/Widgets/D_Button.h"
#include "Classes/Widgets/D_CheckBox.h"
#include "Classes/Widgets/D_Slider.h"
#include "WidgetTest.h"
#include "engine/views/Slider.h"

using namespace engine;

namespace {

constexpr float Pressed = 0.85f;   // scale of a canvas while a finger is on it
constexpr int BeatsPerSecond = 6;  // how often a held canvas repeats its event

class TouchTest : public WidgetTest {
protected:
    // A canvas of 200 x 100, whose bottom left corner is at (100, 100).
    D_Canvas* addTarget() { return append(touchable({100, 100, 200, 100})); }
    static constexpr Point OnTarget{150, 150};

    Events events;
};

}  // namespace

TEST_F(TouchTest, a_canvas_distinguishes_taps_from_swipes) {
    D_Canvas* target = addTarget();
    events.listen(target);
    const Point from{190, 150};
    const struct {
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
        EXPECT_FLOAT_EQ(target->getScaleX(), Pressed);
        if (c.to != from) move(c.to);
        up(c.to);
        EXPECT_FLOAT_EQ(target->getScaleX(), 1);
        EXPECT_EQ(events.seen, c.kinds);
    }
}

TEST_F(TouchTest, after_a_swipe_only_the_first_click_handler_runs) {
    D_Canvas* target = addTarget();
    target->AppendEvent(EvtMovedRight, bind(&events, [](D_Control*) {}));
    int first = 0, second = 0;
    for (int* calls : {&first, &second})
        target->AppendEvent(EvtClick, bind(&events, [calls](D_Control*) { ++*calls; }));
    drag(OnTarget, OnTarget + Point{60, 0}, 2);
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 0);
    tap(OnTarget);
    EXPECT_EQ(second, 1);
}

TEST_F(TouchTest, a_held_canvas_repeats_its_event_until_it_is_hidden) {
    D_Canvas* target = addTarget();
    events.listen(target);
    down(OnTarget);
    frames(FramesPerSecond);
    EXPECT_NEAR(events.count(EvtHeld), BeatsPerSecond, 1);
    target->setVisible(false);
    EXPECT_EQ(events.count(EvtReleasedOutside), 1);
    const int beats = events.count(EvtHeld);
    frames(FramesPerSecond);
    up(OnTarget);
    EXPECT_EQ(events.count(EvtHeld), beats);
    EXPECT_EQ(events.count(EvtReleasedOutside), 1);
    target->setVisible(true);
    EXPECT_FLOAT_EQ(target->getScaleX(), 1);
}

TEST_F(TouchTest, a_held_cell_keeps_its_rhythm_when_its_handler_is_replaced) {
    D_Canvas* cell = addTarget();
    int beats = 0;
    std::function<void()> replaceHandler = [&] {
        cell->RemoveAllEvent();
        cell->AppendEvent(EvtHeld, bind(&events, [&](D_Control*) {
                              ++beats;
                              replaceHandler();
                          }));
    };
    replaceHandler();
    down(OnTarget);
    frames(FramesPerSecond);
    EXPECT_NEAR(beats, BeatsPerSecond, 1);
    // After its handlers were removed, the cell doesn't repeat any more, even if it gets new ones.
    cell->RemoveAllEvent();
    up(OnTarget);
    replaceHandler();
    frames(FramesPerSecond);
    EXPECT_NEAR(beats, BeatsPerSecond, 1);
}

TEST_F(TouchTest, the_control_in_front_gets_the_touch) {
    D_Canvas* below = addTarget();
    auto* button = makeControl<D_Button>(100.f, 50.f, "Go");
    button->SetTouchEnable(true);
    below->Append(button, "Button");
    Events onBelow, onButton;
    onBelow.listen(below);
    onButton.listen(button);
    tap(middle(button));
    EXPECT_EQ(onButton.count(EvtClick), 1);
    EXPECT_EQ(onBelow.count(EvtClick), 0);

    // A disabled button ignores touches.
    button->SetEnabled(false);
    tap(middle(button));
    EXPECT_EQ(onButton.count(EvtClick), 1);
    EXPECT_TRUE(button->IsEnabled());
}

TEST_F(TouchTest, a_window_in_front_gets_the_touch_even_if_a_control_behind_it_appears_later) {
    D_Canvas* behind = addTarget();
    const std::unique_ptr<D_Frame> front(D_UI::Instance()->CreateFrame("Front", 1024, 768));
    front->SetEvtPriority(WindowPriority);
    D_Canvas* inFront = touchable({100, 100, 200, 100});
    front->Append(inFront, "Target");
    front->SetVisible(true);
    Events onBehind, onFront;
    onBehind.listen(behind);
    onFront.listen(inFront);
    behind->setVisible(false);
    behind->setVisible(true);
    tap(OnTarget);
    EXPECT_EQ(onFront.count(EvtClick), 1);
    EXPECT_EQ(onBehind.count(EvtClick), 0);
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
        D_Canvas* target = addTarget();
        closer.calls = 0;
        target->AppendEvent(kind, &closer, &Closer::close);
        target->AppendEvent(kind, &closer, &Closer::close);
        target->AppendEvent(kind, &closer, &Closer::later);
        tap(OnTarget);
        EXPECT_EQ(closer.calls, 1);
        pause();
    }
}

TEST_F(TouchTest, touches_need_a_visible_enabled_and_allowed_target) {
    D_Canvas* panel = addTarget();
    panel->SetTouchEnable(false);
    D_Canvas* target = touchable({180, 20, 100, 50});  // the last 80 units are outside of the panel
    panel->Append(target, "Target");
    events.listen(target);
    const auto taps = [&](Point at) {
        events.seen.clear();
        tap(at);
        return events.count(EvtClick) == 1;
    };
    const Point inside{290, 145}, outside{340, 145};  // points inside and outside of the panel
    EXPECT_TRUE(taps(inside));
    EXPECT_FALSE(taps(outside));
    target->SetClipToAncestors(false);
    EXPECT_TRUE(taps(outside));
    target->setRectTouch({0, 0, 20, 50});
    EXPECT_FALSE(taps(outside));
    target->setRectTouch({0, 0, 0, 50});  // an empty rectangle stands for the whole control
    EXPECT_TRUE(taps(outside));
    bool allowed = false;
    target->SetEventCheck(bind(&events, [&](D_Control*) { return allowed; }));
    EXPECT_FALSE(taps(inside));
    allowed = true;
    EXPECT_TRUE(taps(inside));
    m_frame->SetEnabled(false);
    EXPECT_FALSE(taps(inside));
}

TEST_F(TouchTest, a_tap_beside_a_small_control_still_hits_it) {
    std::string clicked;
    const auto nameClicks = [&](D_Canvas* control, const std::string& name) {
        control->AppendEvent(EvtClick, bind(&events, [&clicked, name](D_Control*) { clicked += name; }));
    };
    D_Canvas* card = append(touchable({100, 100, 400, 400}));
    nameClicks(card, "card");
    const auto addToCard = [&](const std::string& name, Rect place) {
        D_Canvas* control = touchable(place);
        card->Append(control, name);
        nameClicks(control, name);
        return control;
    };
    const auto tapped = [&](Point at) {
        clicked.clear();
        tap(at);
        pause();
        return clicked;
    };
    addToCard("small", {200, 200, 40, 40});  // in the window, this control reaches from 300 to 340
    addToCard("large", {260, 170, 100, 100});
    frames();
    EXPECT_EQ(tapped({320, 320}), "small");
    EXPECT_EQ(tapped({285, 320}), "small");
    EXPECT_EQ(tapped({275, 320}), "card") << "a thumb reaches 41 from the middle";
    EXPECT_EQ(tapped({345, 320}), "small");
    EXPECT_EQ(tapped({355, 320}), "card") << "closer to the large one";
    EXPECT_EQ(tapped({362, 320}), "large");
    // A tap on a disabled control doesn't hit the small one beside it.
    addToCard("grey", {150, 200, 46, 40})->SetTouchEnable(false);
    frames();
    EXPECT_EQ(tapped({290, 320}), "card");
    EXPECT_EQ(tapped({299, 320}), "small");
    // A panel without a handler still covers what is behind it.
    append(touchable({240, 300, 55, 40}));
    frames();
    EXPECT_EQ(tapped({290, 320}), "");
}

TEST_F(TouchTest, a_thumb_that_rolls_over_the_edge_of_a_control_still_taps_it) {
    events.listen(addTarget());
    const Point belowTheEdge{150, 198};
    for (const auto& [way, clicks] : {std::pair{12.f, 1}, {18.f, 0}}) {
        events.seen.clear();
        drag(belowTheEdge, belowTheEdge + Point{0, way}, 2);
        EXPECT_EQ(events.count(EvtClick), clicks) << way;
        pause();
    }
}

TEST_F(TouchTest, a_touch_that_the_system_cancels_releases_its_control) {
    D_Canvas* target = addTarget();
    events.listen(target);
    down(OnTarget);
    hostTouch(TouchDispatcher::Cancelled, 0, OnTarget.x, float(m_height) - OnTarget.y);
    frames();
    EXPECT_FLOAT_EQ(target->getScaleX(), 1);
    EXPECT_EQ(events.count(EvtReleasedOutside), 1);
    EXPECT_EQ(events.count(EvtClick), 0);
}

TEST_F(TouchTest, a_check_box_toggles_with_each_tap_and_its_copies_start_unchecked) {
    auto* box = makeControl<D_CheckBox>(50.f, 50.f);
    box->SetTouchEnable(true);
    constexpr int filler = 30;
    box->SetFiller(ImgFile, "ui/base/coin.png", filler, filler);
    append(box);
    tap({25, 25});
    EXPECT_TRUE(box->IsChecked());
    auto* copy = static_cast<D_CheckBox*>(box->Clone());
    EXPECT_FALSE(copy->IsChecked());
    EXPECT_EQ(copy->GetFillerWidth(), filler);
    tap({25, 25});
    EXPECT_FALSE(box->IsChecked());
}

TEST_F(TouchTest, a_slider_follows_the_finger_to_its_ends) {
    auto* control = makeControl<D_Slider>();
    control->setPosition(100, 100);
    append(control);
    frames();
    const auto value = [&] { return control->slider()->getValue(); };
    const Size size = control->getContentSize();
    const float y = 100 + size.height / 2;
    down({100 + size.width / 2, y});
    EXPECT_NEAR(value(), 2.5, 0.1);
    move({100 + size.width * 2, y});
    EXPECT_FLOAT_EQ(value(), 5);
    move({10, y});
    up({10, y});
    EXPECT_FLOAT_EQ(value(), 0);
}
