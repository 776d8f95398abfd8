// Simulated players for the search for a raid: "rivals". Their towns grow with the player's, so that raids on
// them stay worth it.
#pragma once

#include <span>

#include "server/World.h"

namespace sample {

std::span<const PlayerStart> rivals();
constexpr bool isRival(int64_t userId) { return userId >= FirstRival && userId < FirstRival + World::Rivals; }

// Returns which part of his full savings a simulated player has earned since `counted`, and sets `counted` to
// the present time. In 12 hours he earns all of them. Within the first minute it returns 0 and leaves
// `counted` as it is, so that frequent calls lose nothing.
double savedSince(double& counted);

// Sets a rival's town, heroes and savings to fit this player. Does nothing for other accounts.
void updateRival(Account& rival, Account& player);

}  // namespace sample
