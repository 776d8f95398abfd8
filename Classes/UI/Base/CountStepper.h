// Buttons that choose a number: one less, one more, or the maximum. While they are held, it changes faster.
//
//     m_amount.init(this, get<D_Canvas>("CanvasCount"), [this] { showPrice(m_amount.count()); });
//     m_amount.start(most);
#pragma once

#include <functional>

#include "engine/base/Ref.h"

class D_Canvas;

class CountStepper {
public:
    // The canvas contains "minusBtn" and "plusBtn", and perhaps "tomaxBtn" for the maximum and a "CountLabel"
    // that shows the number. `changed` is called by each `start`, `set` and tap.
    void init(engine::Ref* owner, D_Canvas* canvas, std::function<void()> changed);
    // By how much a held button changes the number each time. By default it adds 10, or subtracts 5 to 50,
    // the more the higher the number is.
    void setHoldStep(int step) { setHoldStep(step, step); }
    void setHoldStep(int more, int less) {
        m_heldMore = more;
        m_heldLess = less;
    }
    // The last button adds `step` instead of choosing the maximum.
    void leapBy(int step) { m_leap = step; }
    // Sets the limits, and chooses `least`.
    void start(int most, int least = 1);
    // Chooses a number, or the nearest one within the limits, and calls `changed`.
    void set(int count);
    int count() const { return m_count; }

private:
    D_Canvas* m_canvas = nullptr;
    std::function<void()> m_changed;
    int m_count = 1, m_least = 1, m_most = 1;
    int m_heldMore = 0, m_heldLess = 0;  // see `setHoldStep`; 0: the default
    int m_leap = 0;                      // see `leapBy`; 0: the last button chooses the maximum
};
