// The accounts with which the servers begin, and the plans of their towns.
#pragma once

#include <span>

#include "server/World.h"

namespace sample {

// Accounts with towns that were designed by hand: first those for players, then simulated ones.
std::span<const PlayerStart> people();
constexpr size_t PlayerStarts = 5;         // how many of them are for players
std::span<const PlayerStart> villagers();  // sorted by id

}  // namespace sample
