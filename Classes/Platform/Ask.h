// Questions that a desktop asks the player in a window of the game, and the keys that answer them.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/base/Geometry.h"

// Shows the text with this number as a question, and calls `then` when the player taps OK.
void askPlayer(uint32_t question, const std::function<void()>& then);

// Returns the point, from the top left, where a tap does what the Enter key should: on the highlighted button
// of a question or notice, on a guide's words to go on, or on the exit after a battle. If `yes` is false,
// returns the point for the Escape key. Null if there is none: Escape then works as the back key.
std::optional<engine::Point> placeOfAnswer(bool yes);
