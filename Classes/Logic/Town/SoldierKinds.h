// The kinds of soldiers, at the player's levels.
#pragma once

#include <string>

struct SoldierDepend;
struct T_SoldierInfo;
struct T_SoldierLvlInfo;

const T_SoldierInfo* soldierKind(int soldier);
// The row for the player's level plus `higher`. Null for an unknown kind.
const T_SoldierLvlInfo* soldierLevel(int soldier, int higher = 0);
std::string soldierName(int soldier);
// What the player still needs for this kind; null if he can train it.
const SoldierDepend* missingFor(int soldier);
