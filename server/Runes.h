// Verses and runes.
#pragma once

#include <array>
#include <cstdint>

#include "server/Account.h"

namespace sample {

// The verse of a hero: four lines, or a rune in the first place.
struct Verse {
    uint8_t level = 0;                 // the hero's versecraft
    std::array<uint16_t, 4> places{};  // ids of lines and runes; 0: empty
};
// Returns the verse of a hero, which is empty at first.
Verse& verseOf(Account& owner, uint8_t hero);

}  // namespace sample
