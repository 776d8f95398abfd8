// Whom the valley begins with, and the plans of their towns.
#pragma once

#include <span>

#include "server/World.h"

namespace sample {

// Those who have a town of their own: first who can be played, then their neighbours.
std::span<const PlayerStart> people();
constexpr size_t Household = 5;            // so many of them can be played
std::span<const PlayerStart> villagers();  // by their ids

}  // namespace sample
