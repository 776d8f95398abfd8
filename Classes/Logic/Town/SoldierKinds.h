// The kinds of soldiers, at the levels to which the player has trained them.
#pragma once

#include <string>

struct SoldierDepend;
struct T_SoldierInfo;
struct T_SoldierLvlInfo;

const T_SoldierInfo* soldierKind(int soldier);  // null for an unknown kind
// The row for the kind's present level plus `higher`. Null for an unknown kind or level.
const T_SoldierLvlInfo* soldierLevel(int soldier, int higher = 0);
std::string soldierName(int soldier);
// Another kind, and its level, that the player needs before he can train this one; null: none.
const SoldierDepend* missingFor(int soldier);
