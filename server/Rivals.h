// The neighbours whom a raider finds: they build as he does, so that their towns are always worth a visit.
#pragma once

#include <span>

#include "server/World.h"

namespace sample {

std::span<const PlayerStart> rivals();
constexpr bool isRival(int64_t userId) { return userId >= FirstRival && userId < FirstRival + World::Rivals; }

// The part of his savings that somebody has put by again since they were counted: half a day after a raid, all. He gets on
// with it, however often others look.
double savedSince(double& counted);

// His town, heroes and savings as this player finds them now. Others are as they are.
void updateRival(Account& rival, Account& player);

}  // namespace sample
