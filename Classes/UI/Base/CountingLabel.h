// A number that runs to its new value in about a second, and throbs on the way.
#pragma once

#include <functional>

#include "engine/base/Ref.h"

class D_Label;

class CountingLabel : public engine::Ref {
public:
    ~CountingLabel() override;

    // Also called with every value on the way, for the bar beside the number.
    void attach(D_Label* label, std::function<void(int value)> shown = {});
    // The value shown is kept in the label's tag.
    int value() const;
    void set(int value);  // at once, wherever it was running to
    void runTo(int target, std::function<void()> arrived = {});
    void stop();
    bool isRunning() const { return m_step != 0; }

private:
    void tick(float);
    void show(int value);
    void arrive();
    void throb(bool on);

    D_Label* m_label = nullptr;
    std::function<void(int)> m_shown;
    std::function<void()> m_arrived;
    int m_target = 0, m_step = 0;
};
