// The state that the game is in, for all that lies below the game controller. GameLogic switches it, and
// answers here.
#pragma once

#include <functional>

#include "Classes/Data/GameStates.h"

class GameObject;
class PlayerBase;

int gameState();
bool enterState(int state);  // false when it is the current one
void onStateSwitch(std::function<void(const GameStateInfo& from, const GameStateInfo& to)> listener);
PlayerBase* battlePlayer();              // the defending side's model in this state
void keepUntilHome(GameObject* object);  // of a battle: until the main city is entered again
