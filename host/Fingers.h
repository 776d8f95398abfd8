// Passes all touches on to the game: those of the mouse, of a touch screen or of a script.
#pragma once

#include "engine/base/Geometry.h"

namespace Fingers {

// `phase`: an engine::TouchDispatcher::Phase. `at`: position from the game's top left.
void touch(int phase, int id, engine::Point at);
void tap(engine::Point at);
// Makes touches as inaccurate as those of thumbs on a phone of six inches: they land up to 2 mm beside their
// target, and then roll by 1 mm. They miss in the same way every time, so that a run can be repeated.
void useThumbs(bool thumbs, engine::Size game);

}  // namespace Fingers
