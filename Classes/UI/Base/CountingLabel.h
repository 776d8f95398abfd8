// A number that counts up or down to its new value in less than 100 steps, and pulses meanwhile.
#pragma once

#include <functional>

#include "engine/base/Ref.h"

class D_Label;

class CountingLabel : public engine::Ref {
public:
    ~CountingLabel() override;

    // `shown` is called with each value that the label shows, for example to fill a bar beside the number.
    void attach(D_Label* label, std::function<void(int value)> shown = {});
    int value() const;  // the number that is shown now
    // Shows a number at once. If the label was counting, its `arrived` is called.
    void set(int value);
    // Counts up or down to `target`. `arrived` is called at the end.
    void runTo(int target, std::function<void()> arrived = {});
    void stop();  // keeps the number that is shown
    bool isRunning() const { return m_step != 0; }

private:
    void tick(float);
    void show(int value);
    void arrive();
    void pulse();
    void endPulse();

    D_Label* m_label = nullptr;
    std::function<void(int)> m_shown;
    std::function<void()> m_arrived;
    // `m_step`: how much each tick adds; 0 while the label doesn't count.
    int m_target = 0, m_step = 0;
};
