// The carousel: items on a ring, which the player turns by steps or by dragging.
#include <cmath>
#include <set>

#include "Classes/Widgets/RoundMoveCanvas.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

struct CarouselTest : WidgetTest {
    RoundMoveCanvas* carousel = nullptr;

    void fill(int items) {
        constexpr float inFront = -90;  // angle of the front place, in degrees
        carousel = add<RoundMoveCanvas>(600.f, 300.f, inFront);
        carousel->SetTouchEnable(true);
        auto* area = makeControl<D_Canvas>(400.f, 200.f);
        area->setPosition(100, 50);
        carousel->SetRoundCanvas(area);
        carousel->SetTemplate(makeControl<D_Canvas>(80.f, 100.f));
        for (int i = 1; i <= items; ++i) {
            const bool isLast = i == items;
            carousel->Append(isLast);
        }
    }
    float angle() const { return carousel->ring()->angle(); }
    bool isBusy() const { return carousel->ring()->isBusy(); }

    // Points on the ring. A finger that moves from one to the other turns the ring.
    static constexpr Point Right{350, 150}, Left{250, 150};
    static void untilItRests() { frames(60); }
};

}  // namespace

TEST_F(CarouselTest, each_step_brings_the_next_item_to_the_front) {
    for (int items : {6, 7}) {
        m_frame.reset();
        fill(items);
        std::set<D_Control*> wereInFront = {carousel->GetTopChild()};
        EXPECT_EQ(carousel->GetTopChild()->GetName(), "Item1");
        EXPECT_FLOAT_EQ(carousel->GetTopChild()->getScale(), 1);
        for (int i = 1; i < items; ++i) {
            carousel->ClockwiseRotate();
            carousel->ClockwiseRotate();  // ignored while it still turns
            untilItRests();
            wereInFront.insert(carousel->GetTopChild());
        }
        EXPECT_EQ(wereInFront.size(), size_t(items));
        carousel->ClockwiseRotate();
        untilItRests();
        EXPECT_EQ(carousel->GetTopChild()->GetName(), "Item1");
    }
}

TEST_F(CarouselTest, an_empty_carousel_can_be_dragged_and_hidden) {
    fill(0);
    carousel->ClockwiseRotate();
    drag(Right, Left);
    EXPECT_FALSE(isBusy());
    m_frame->SetVisible(false);
    EXPECT_FALSE(carousel->GetTopChild());
    EXPECT_TRUE(std::isfinite(angle()));
}

TEST_F(CarouselTest, a_dragged_carousel_stops_with_an_item_in_front) {
    fill(6);
    drag({300, 150}, {310, 150});  // too short a way to turn the ring
    EXPECT_FLOAT_EQ(angle(), 0);
    drag(Right, Left);
    untilItRests();
    EXPECT_NE(angle(), 0);
    EXPECT_NEAR(std::remainder(angle(), 360.f / 6), 0, 0.01);
    EXPECT_FALSE(isBusy());
}

TEST_F(CarouselTest, a_carousel_that_was_hidden_during_a_drag_can_be_turned_again) {
    fill(6);
    down(Right);
    for (float x : {300.f, Left.x}) move({x, Right.y});
    carousel->setVisible(false);
    up(Left);
    untilItRests();
    carousel->setVisible(true);
    EXPECT_FALSE(isBusy());
}

TEST_F(CarouselTest, a_carousel_in_a_closed_window_ignores_drags) {
    fill(6);
    m_frame->SetVisible(false);
    drag(Right, Left);
    untilItRests();
    EXPECT_FLOAT_EQ(angle(), 0);
}
