// The ways to call new heroes with the Calling Bell, and what each costs now.
#pragma once

#include <cstdint>

enum RecruitDraw { DrawOne, DrawThree, DrawTen, DrawForCards, DrawForRibbons };
// Draws for sparks that are possible at any time.
constexpr bool isUsual(RecruitDraw draw) { return draw == DrawOne || draw == DrawThree; }

struct RecruitOffer {
    int heroes;              // how many are called
    int64_t price, held;     // the price in `coin`, and how much of this the player has
    const char* coin;        // picture of what is paid: sparks, cards or ribbons
    uint32_t tooLittle = 0;  // text for a player who has less; 0 for sparks, which he can buy
    uint32_t ended = 0;      // text if the offer is over; 0: it isn't
    bool free = false;       // whether the next hero costs nothing
    bool takesSparks() const { return !tooLittle; }
    bool isTooDear() const { return held < price && !free; }
};

RecruitOffer recruitOffer(RecruitDraw draw);

// What the player buys, as cards and buttons name it. `Wrapped`: the heroes arrive as items in the bag.
enum : uint32_t {
    TextRingOnce = 34499,
    TextRingThreeTimes = 34500,
    TextRingOnceWrapped = 34501,
    TextRingThreeTimesWrapped = 34502
};
