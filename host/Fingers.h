// All touches on their way to the game, whoever gives them: the mouse, a touch screen or a script.
#pragma once

#include "engine/base/Geometry.h"

namespace Fingers {

// From the top left of the game: 0 down, 1 moved, 2 up.
void touch(int phase, int id, engine::Point at);
// Thumbs on a phone of six inches land up to 2 mm beside their target, and roll by 1 mm while they come to rest, before
// they go anywhere. They miss in the same way every time, so that a run can be repeated.
void useThumbs(bool thumbs, engine::Size game);

}  // namespace Fingers
