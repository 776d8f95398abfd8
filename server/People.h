// The accounts with which the servers begin, and the plans of their towns.
#pragma once

#include <span>

#include "server/World.h"

namespace sample {

// Accounts with towns that were designed by hand: first those for players, then simulated ones.
std::span<const PlayerStart> people();
constexpr size_t PlayerStarts = 5;  // how many of them are for players
// Further simulated players, who fill guilds and rankings, sorted by id.
std::span<const PlayerStart> villagers();

}  // namespace sample
