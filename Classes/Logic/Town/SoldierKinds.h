// The kinds of soldiers as the player has them.
#pragma once

#include <string>

struct SoldierDepend;
struct T_SoldierInfo;
struct T_SoldierLvlInfo;

const T_SoldierInfo* soldierKind(int soldier);
// At the player's level. Null for an unknown kind.
const T_SoldierLvlInfo* soldierLevel(int soldier, int higher = 0);
std::string soldierName(int soldier);
// What a kind still waits for; null when it can be trained.
const SoldierDepend* missingFor(int soldier);
