// Counts down the time that is left, in a label.
//
//     m_left.attach(get<D_Label>("TimeLabel"));
//     m_left.start(seconds, [this] { Refresh(); });
#pragma once

#include <functional>
#include <string>

#include "engine/base/Ref.h"

class D_Label;

// "2d5h" while there are days, else "05:30:00".
std::string remainingTime(int64_t seconds);

class Countdown : public engine::Ref {
public:
    ~Countdown() override;

    // `form` makes the label's text: [](int64_t left) { return formatText(GetTextInfo(…), …); }
    void attach(D_Label* label, std::function<std::string(int64_t left)> form = remainingTime);
    // Starts to count down from `seconds`. The label is visible while the time runs; `over` is called at its
    // end. If `seconds` is 0, the label is hidden, and `over` isn't called.
    void start(int64_t seconds, std::function<void()> over = {});
    void stop();           // ends the countdown without calling `over`
    int64_t left() const;  // in seconds; 0 if it isn't running

private:
    void tick(float);  // called every second

    D_Label* m_label = nullptr;
    std::function<std::string(int64_t)> m_form;
    std::function<void()> m_over;
    double m_end = 0;  // the end, in milliseconds of the engine's clock; 0: not running
};
