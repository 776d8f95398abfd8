// Chance for show: which sound, which wobble. Battles have their own generator.
#pragma once

#include <cstdint>

namespace engine {

int32_t randomInt();  // 0 to 2^31 - 1
float random01();     // below 1

// From here on the same as at every other run: for pictures that are compared.
void resetRandom();

}  // namespace engine
