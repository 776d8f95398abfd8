// A function of the screens of the war for territory that several of them use.
#pragma once

class FormBase;

// Takes the rewards that wait for the player. If the bag is full, tells him so instead; `caller` is the
// window from which he comes, or null.
void takeTerritoryReward(FormBase* caller);
