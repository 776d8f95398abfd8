// Pets and their eggs.
#pragma once

#include "Classes/Logic/Pets/Player_Pet.h"
#include "server/Account.h"

namespace sample {

void layEgg(Account& me, int type);  // in EggLoft.cpp; `type`: from 1
// Adds a pet, or another card if the player already has one of its family.
void addPet(Account& me, uint16_t pet);
// The bonus that the player's pets give him together, as a percentage or a number: see Petadd.xml.
int habitOf(Account& me, E_PetAddInfo_ID habit);
float habitFactor(Account& me, E_PetAddInfo_ID habit);  // factor for times and prices, which pets reduce

}  // namespace sample
