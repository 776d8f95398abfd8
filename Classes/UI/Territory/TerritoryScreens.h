// A function of the screens of the war for territory that several of them use.
#pragma once

class FormBase;

// Takes the reward of the last war. If the bag is full, tells the player so instead; `caller` is the window
// from which he comes, or null.
void takeTerritoryReward(FormBase* caller);
