// What a computer asks the player, in a window of the game and in his language, and how its keys answer.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/base/Geometry.h"

// By the number of its text; what follows waits for his OK.
void askPlayer(uint32_t question, const std::function<void()>& then);

// Where a tap does what Enter means, from the top left: the button that stands out in a question, the next words of a
// guide, the way home after a battle. Or what Escape means where the back key does nothing. Null when nobody waits for
// an answer.
std::optional<engine::Point> placeOfAnswer(bool yes);
