// Messages about the player's goals and tasks.
#pragma once

#include <cstdint>

void RequestGainAchieveAward(int32_t task);
void RequestGainActiveTaskAward(int32_t task);
void RequestGainTargetTaskAward(int32_t task);  // of the first week
// The player has done what a task wants: opened a screen, gone to a place.
void RequesCompleteActiveTask(int32_t task);
// How often he has battled today; the answer goes to the screens that count the attempts.
void RequestBattleNum();
