// The parts of a screen that hide the map, and what stands on it, from the player.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"

class D_Control;
class D_Frame;

namespace MapCovers {

engine::Rect placeOf(const D_Control& control);  // in window coordinates
// The areas of the visible controls that have a background or take touches. Controls inside of them are left
// out.
std::vector<engine::Rect> of(const D_Frame& layout);
// The edges of the screen that the camera cut-out takes.
std::vector<engine::Rect> cutOut();

}  // namespace MapCovers
