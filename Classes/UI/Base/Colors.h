// The colours of numbers: white while there is enough, a coral where something is missing and a
// leaf green for what grows, both soft enough to be read on dark ground.
#pragma once

#include "engine/base/Color.h"

constexpr engine::Color3 White{255, 255, 255}, Red{255, 122, 104}, Green{155, 224, 90};
constexpr engine::Color3 enoughColor(bool enough) { return enough ? White : Red; }
