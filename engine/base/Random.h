// Random numbers. Battles have a generator of their own.
#pragma once

#include <cstdint>

namespace engine {

int32_t randomInt();  // 0 to 2^31 - 1
float random01();     // from 0 to below 1

// Restarts the generator, so that each run has the same numbers: for pictures that are compared.
void resetRandom();

}  // namespace engine
