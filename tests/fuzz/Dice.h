// Random numbers that a seed repeats.
#pragma once

#include <cstdlib>
#include <random>

class Dice {
public:
    explicit Dice(uint32_t seed = 1) : m_random(seed) {}
    // Returns a number from 0 to `sides` - 1.
    size_t operator()(size_t sides) { return sides ? m_random() % sides : 0; }

private:
    std::mt19937 m_random;
};

// Reads a number from an environment variable.
inline long setting(const char* name, long fallback) {
    const char* value = std::getenv(name);
    return value ? std::atol(value) : fallback;
}
