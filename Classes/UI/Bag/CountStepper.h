// Buttons that choose how many: one less, one more, or all. Held down, they hurry.
#pragma once

#include <functional>

#include "engine/base/Ref.h"

class D_Canvas;
class D_Control;

class CountStepper {
public:
    // The buttons stand in the canvas as "minusBtn", "plusBtn" and "tomaxBtn", their faces in "Img".
    void init(engine::Ref* owner, D_Canvas* canvas, std::function<void()> changed);
    // From one to so many.
    void start(int most);
    int count() const { return m_count; }

private:
    void set(int count);
    void enable(D_Canvas* button, bool on);

    D_Canvas *m_less = nullptr, *m_more = nullptr, *m_all = nullptr;
    std::function<void()> m_changed;
    int m_count = 1, m_most = 1;
};
