// Lets heroes have verses and runes.
#pragma once

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "server/Runes.h"

// Gives a hero of the player versecraft of this level, in the game and on the server. In the game, his verse
// is empty then.
inline void letWrite(sample::Account& owner, uint32_t hero, uint8_t level = 6) {
    sample::verseOf(owner, uint8_t(hero)).level = level;
    constexpr uint16_t noLine = 0;
    GetMainPlayer()->GetHeroById(hero)->SetPosyInfo(level, noLine, noLine, noLine, noLine);
}
