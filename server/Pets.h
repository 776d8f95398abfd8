// Pets and their eggs.
#pragma once

#include "Classes/Logic/Pets/Player_Pet.h"
#include "server/Account.h"

namespace sample {

// Adds an egg that isn't in a nest, if there is room for it. `type`: from 1. Defined in EggLoft.cpp.
void layEgg(Account& me, int type);
// Adds a pet, or another card if the player already has one of its family.
void addPet(Account& me, uint16_t pet);
// The bonus that the player's pets give him together, as a percentage or a number: see Petadd.xml. 0 unless he
// has all pets of the habit.
int habitOf(Account& me, E_PetAddInfo_ID habit);
float habitFactor(Account& me, E_PetAddInfo_ID habit);  // factor for times and prices, which pets reduce

}  // namespace sample
