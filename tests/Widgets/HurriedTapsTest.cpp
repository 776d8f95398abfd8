// Double taps, and hurried taps: the player doesn't mean a button that has just appeared under his finger
// (LastTap.h).
#include "WidgetTest.h"

using namespace engine;

namespace {

const Rect Place{100, 100, 200, 100};
constexpr Point InPlace{200, 150};

class DoubleTapTest : public WidgetTest {
protected:
    void tapQuickly(int taps) {
        pause();
        onCard.seen.clear();
        onButton.seen.clear();
        for (; taps > 0; --taps) {
            tap(InPlace);
            frames(5);
        }
    }

    D_Canvas *card = append(touchable(Place)), *button = append(touchable({150, 120, 100, 60}));
    Events onCard, onButton;
};

// A tap on the opener shows two buttons with prices: one at the place of the tap, and one beside that place.
class PriceTest : public WidgetTest {
protected:
    PriceTest() {
        paidInPlace.listen(inPlace);
        paidBeside.listen(beside);
        for (D_Canvas* price : {inPlace, beside}) price->SetFinal(true);
        opener->AppendEvent(EvtClick, bind(&screen, [this](D_Control*) { showPrices(true); }));
        showPrices(false);
        pause();
    }
    void showPrices(bool on) {
        for (D_Canvas* price : {inPlace, beside}) price->setVisible(on);
    }

    static constexpr Point Beside{600, 150};
    D_Canvas *opener = append(touchable(Place)), *inPlace = append(touchable(Place)),
             *beside = append(touchable({500, 100, 200, 100}));
    Events paidInPlace, paidBeside, screen;
};

}  // namespace

TEST_F(DoubleTapTest, a_toggle_counts_it_once) {
    onCard.listen(card);
    onButton.listen(button);
    tapQuickly(2);
    EXPECT_EQ(onButton.count(EvtClick), 2);
    button->SetToggle(true);
    tapQuickly(3);
    EXPECT_EQ(onButton.count(EvtClick), 1);
    EXPECT_EQ(onCard.count(EvtClick), 0);
}

TEST_F(DoubleTapTest, it_does_not_reach_the_card_behind_a_button_that_the_first_tap_disables) {
    onCard.listen(card);
    onButton.listen(button);
    button->AppendEvent(EvtClick, bind(&onButton, [this](D_Control*) { button->SetTouchEnable(false); }));
    tapQuickly(2);
    EXPECT_EQ(onButton.count(EvtClick), 1);
    EXPECT_EQ(onCard.count(EvtClick), 0);
}

TEST_F(PriceTest, a_price_button_that_appears_ignores_taps_until_the_player_pauses) {
    // Frames between the taps: together with a tap they take 0.3 to 0.6 seconds.
    for (int between : {7, 12, 16}) {
        SCOPED_TRACE(between);
        showPrices(false);
        pause();
        paidInPlace.seen.clear();
        for (int taps = 0; taps < 10; ++taps) {
            tap(InPlace);
            frames(between);
        }
        EXPECT_EQ(paidInPlace.count(EvtClick), 0);
        pause();
        // After a pause every tap counts.
        for (int taps = 1; taps <= 3; ++taps) {
            tap(InPlace);
            frames(between);
            EXPECT_EQ(paidInPlace.count(EvtClick), taps);
        }
    }
}

TEST_F(PriceTest, a_price_button_that_appears_elsewhere_can_be_tapped_at_once) {
    tap(InPlace);
    for (int taps = 1; taps <= 4; ++taps) {
        tap(Beside);
        EXPECT_EQ(paidBeside.count(EvtClick), taps);
        frames(7);
    }
}

TEST_F(PriceTest, a_price_button_that_appears_during_quick_taps_ignores_them) {
    const auto tapQuickly = [&](Point at) {
        tap(at);
        frames(7);
    };
    for (int taps = 0; taps < 2; ++taps) tapQuickly({800, 600});
    showPrices(true);
    for (Point at : {Point{700, 600}, Point{900, 600}, Beside}) tapQuickly(at);
    EXPECT_EQ(paidBeside.count(EvtClick), 0);
}

TEST_F(PriceTest, a_price_button_that_appears_just_before_quick_taps_ignores_them) {
    showPrices(true);
    frames(3);
    for (int taps = 0; taps < 3; ++taps) {
        tap(Beside);
        frames(12);
    }
    EXPECT_EQ(paidBeside.count(EvtClick), 0);
}

TEST_F(PriceTest, a_price_button_can_be_tapped_soon_after_scrolling) {
    drag(InPlace + Point{0, 100}, InPlace);
    showPrices(true);
    frames(12);
    tap(InPlace);
    EXPECT_EQ(paidInPlace.count(EvtClick), 1);
}
