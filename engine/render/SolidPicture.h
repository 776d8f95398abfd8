// Tells whether a finger touches a picture, or a transparent part through which others are seen.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

class Sprite;

// Whether the picture is more than half opaque at a point of the sprite. False outside the picture. Reads the
// picture's file, which is too slow for each frame.
bool isSolidAt(const Sprite& sprite, Point local);

}  // namespace engine
