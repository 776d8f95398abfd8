// Random numbers that a seed repeats.
#pragma once

#include <cstddef>
#include <cstdint>
#include <random>

class Dice {
public:
    explicit Dice(uint32_t seed = 1) : m_random(seed) {}
    // Returns a number below `sides`; 0 without sides.
    size_t operator()(size_t sides) { return sides ? m_random() % sides : 0; }

private:
    std::mt19937 m_random;
};
