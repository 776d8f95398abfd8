// What the client tells and asks about the player's tasks.
#pragma once

#include <cstdint>

// The player has done what a task wants: opened a screen, gone to a place.
void RequesCompleteActiveTask(int32_t task);
// How often he has battled today; the answer goes to the screens that count the attempts.
void RequestBattleNum();
