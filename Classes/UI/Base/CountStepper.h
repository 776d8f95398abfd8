// Buttons that choose how many: one less, one more, or all. Held down, they hurry.
//
//     m_amount.init(this, get<D_Canvas>("CanvasCount"), [this] { showPrice(m_amount.count()); });
//     m_amount.start(most);
#pragma once

#include <functional>

#include "engine/base/Ref.h"

class D_Canvas;

class CountStepper {
public:
    // The buttons stand in the canvas as "minusBtn", "plusBtn" and, if it likes, "tomaxBtn"; a "CountLabel"
    // shows the number.
    void init(engine::Ref* owner, D_Canvas* canvas, std::function<void()> changed);
    // While a button is held: always so many. Else the higher the number, the faster.
    void setHoldStep(int step) { setHoldStep(step, step); }
    void setHoldStep(int more, int less) { m_heldMore = more, m_heldLess = less; }
    // In place of all, the last button adds so many.
    void leapBy(int step) { m_leap = step; }
    // From the least to the most.
    void start(int most, int least = 1);
    void set(int count);
    int count() const { return m_count; }

private:
    D_Canvas* m_canvas = nullptr;
    std::function<void()> m_changed;
    int m_count = 1, m_least = 1, m_most = 1, m_heldMore = 0, m_heldLess = 0, m_leap = 0;
};
