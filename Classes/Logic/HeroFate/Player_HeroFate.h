// The fates of hero families. So far what a hero gains from a level of his.
#pragma once

#include <cstdint>

class Player_HeroFate {
public:
    static Player_HeroFate* Instance();

    // The seven values of every bonus, and levels of his skill. False, and zeros, for a family without a
    // fate.
    bool GetHeroFateAttr(uint32_t (&sums)[8], uint16_t mark, uint8_t level) const;
};
