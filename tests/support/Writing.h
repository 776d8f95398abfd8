// Gives a hero versecraft, in the game and on the server. Without it he can have no verses or runes.
#pragma once

#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "server/Runes.h"

inline void letWrite(sample::Account& owner, uint32_t hero, uint8_t level = 6) {
    sample::verseOf(owner, uint8_t(hero)).level = level;
    GetMainPlayer()->GetHeroById(hero)->SetPosyInfo(level, 0, 0, 0, 0);
}
