// The game's state, for code that can't use `GameLogic`, which switches the state and implements these
// functions.
#pragma once

#include <functional>

#include "Classes/Data/GameStates.h"

class GameObject;
class PlayerBase;

// States are an `E_Game_State`.
int gameState();
bool enterState(int state);  // false if it is already the current state
void onStateSwitch(std::function<void(const GameStateInfo& from, const GameStateInfo& to)> listener);
PlayerBase* battlePlayer();              // the owner of the defending side in this state
void keepUntilHome(GameObject* object);  // deletes a battle's object when the player is back in his town
