// A function of the screens of the war for territory that several of them use.
#pragma once

class FormBase;

// Takes the reward of the last war. If the bag is full, the player is told, and `caller` is shown again
// afterwards.
void takeTerritoryReward(FormBase* caller);
