// Colours of texts: the coral and the leaf green are soft enough to be read on dark ground.
#pragma once

#include "engine/base/Color.h"

constexpr engine::Color3 White{255, 255, 255}, Red{255, 122, 104}, Green{155, 224, 90};
constexpr engine::Color3 enoughColor(bool enough) { return enough ? White : Red; }
