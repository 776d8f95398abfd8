// Environment variables by which the caller of these tests sets how long and from where they try.
#pragma once

#include <chrono>
#include <cstdint>
#include <cstdlib>

// Returns the number in a variable, or `fallback` if it isn't set.
inline long setting(const char* name, long fallback) {
    const char* value = std::getenv(name);
    return value ? std::atol(value) : fallback;
}

// FUZZ_SEED: the first seed of the random numbers. Each round uses the next seed.
inline uint32_t firstSeed() { return uint32_t(setting("FUZZ_SEED", 1)); }

// The time for which a test goes on: FUZZ_SECONDS, times a factor for tests that need longer. It begins when
// this object is made.
class TimeToTry {
public:
    explicit TimeToTry(int factor = 1)
        : m_end(Clock::now() + std::chrono::seconds(factor * setting("FUZZ_SECONDS", 3))) {}
    bool isOver() const { return Clock::now() >= m_end; }

private:
    using Clock = std::chrono::steady_clock;
    const Clock::time_point m_end;
};
