// Pets and their eggs.
#pragma once

#include "server/Account.h"

namespace sample {

void layEgg(Account& me, int type);
// Somebody new, or another card of somebody known.
void welcome(Account& me, uint16_t pet);
// What the pets who live with him do for him together, in percent or by so many, as Petadd.xml says.
enum PetHabit : uint16_t {
    LongEars = 998,
    EarlyBirds = 999,
    WarmLoft = 1000,
    BedtimeStories = 1001,
    NightFinds = 1002,
    SmallHands = 1003,
    ManyPaws = 1004,
    DeepPockets = 1006,
    TeaInBed = 1008,
    InkNoses = 1009,
    MagpieFriends = 1010
};
int habitOf(Account& me, PetHabit habit);
float lessBy(Account& me, PetHabit habit);  // what is left of a time or a price

}  // namespace sample
