// A countdown that its owner advances: call one of the last three functions in each frame. All times are in
// seconds. Once no time is left, `TimeOver` returns false, and the other two return true.
#pragma once

#include <algorithm>

class CMyTimer {
public:
    // Doesn't start the countdown. Until `Startup` is called, no time is left.
    explicit CMyTimer(float interval = 0) : m_interval(interval) {}

    void Startup(float interval) { m_interval = m_remaining = interval; }
    void Clear() { m_interval = m_remaining = 0; }
    void IncInterval(float amount, float cap) {
        m_interval = std::min(m_interval + amount, cap);
        m_remaining = std::min(m_remaining + amount, cap);
    }
    void DecInterval(float amount) {
        m_interval = std::max(m_interval - amount, 0.f);
        m_remaining = std::max(m_remaining - amount, 0.f);
    }
    float GetRemain() { return m_remaining = std::max(m_remaining, 0.f); }

    bool IsTimeOut(float dt) { return (m_remaining -= dt) <= 0; }
    // Repeats: true on each time-out, and starts again.
    bool ToNextTime(float dt) {
        if (!IsTimeOut(dt)) return false;
        m_remaining = m_interval;
        return true;
    }
    // Runs once: true on the time-out, then stopped.
    bool TimeOver(float dt) {
        if (m_remaining <= 0 || !IsTimeOut(dt)) return false;
        Clear();
        return true;
    }

private:
    float m_interval;
    float m_remaining = 0;
};
