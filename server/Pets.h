// Pets and their eggs.
#pragma once

#include "Classes/Logic/Pets/Player_Pet.h"
#include "server/Account.h"

namespace sample {

void layEgg(Account& me, int type);
// Somebody new, or another card of somebody known.
void addPet(Account& me, uint16_t pet);
// What the pets who live with him do for him together, in percent or by so many, as Petadd.xml says.
int habitOf(Account& me, E_PetAddInfo_ID habit);
float habitFactor(Account& me, E_PetAddInfo_ID habit);  // what is left of a time or a price

}  // namespace sample
