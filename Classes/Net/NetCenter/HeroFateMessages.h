// Requests about the fates of hero families.
#pragma once

#include <cstdint>

// Who comes in place of heroes of the family, in heroes.
struct HeroFateHelp {
    uint8_t substitutes = 0, cards = 0;
};

void RequestHeroFateActivate(uint16_t hero);
void RequestHeroFateUpgrade(uint16_t hero, HeroFateHelp help, bool credits);
void RequestHeroFateMapReward(uint8_t map);
