// Functions of the war for territory that several of its files use.
#pragma once

class FormBase;

// --- TerritoryActivity.cpp

// Adds the war to the list of the guild's activities.
void addTerritoryActivity();
// Takes the rewards that wait for the player. If the bag is full, tells him so instead; `caller` is the
// window from which he comes, or null.
void takeTerritoryReward(FormBase* caller);
