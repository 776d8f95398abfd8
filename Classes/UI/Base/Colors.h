// The colours of numbers: white while there is enough, a coral that reads well on dark
// pills where something is missing.
#pragma once

#include "engine/base/Color.h"

constexpr engine::Color3 White{255, 255, 255}, Red{255, 122, 104};
constexpr engine::Color3 enoughColor(bool enough) { return enough ? White : Red; }
