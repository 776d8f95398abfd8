// What one sees of a picture, and not through it: for fingers on things that stand before each other.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

class Sprite;

// Whether the picture is more than half opaque there. Its file is read again: for taps, not for frames.
bool isSolidAt(const Sprite& sprite, Point local);

}  // namespace engine
