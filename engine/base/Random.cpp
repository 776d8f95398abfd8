#include "engine/base/Random.h"

#include <random>

namespace engine {

namespace {
std::mt19937& source() {
    static std::mt19937 numbers{std::random_device{}()};
    return numbers;
}
}  // namespace

void resetRandom() { source().seed(); }

int32_t randomInt() { return int32_t(source()() >> 1); }
// 24 bits: more would round up to 1.
float random01() { return float(source()() >> 8) * 0x1p-24f; }

}  // namespace engine
