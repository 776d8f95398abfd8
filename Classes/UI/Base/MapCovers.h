// What a screen lays over a map: whoever stands below it isn't seen.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"

class D_Control;
class D_Frame;

namespace MapCovers {

engine::Rect placeOf(const D_Control& control);  // in the window
// Everything on it that has a ground of its own or takes touches, as long as it can be seen.
std::vector<engine::Rect> of(const D_Frame& layout);
// Where the camera sits.
std::vector<engine::Rect> cutOut();

}  // namespace MapCovers
