// Requests about the player's pets.
#pragma once

#include <cstdint>

// The pet follows the hero from now on; 0: nobody.
void RequestPetPossessionHero(uint16_t pet, uint8_t hero);
