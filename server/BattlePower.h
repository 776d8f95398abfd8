// How strong the whole valley thinks somebody is.
#pragma once

#include "Classes/Logic/Player/Player_Power.h"
#include "server/Account.h"

namespace sample {

// They talk of him, and that opens what comes next, which a letter names: however slowly he builds, something new
// begins.
void unlockNextMode(Account& newcomer);
bool isBelowFirstMode(Account& newcomer);  // he is too weak for the first of it

// What that has opened for him stays open, though he has grown weaker since.
bool hasReached(Account& me, int64_t power);
template <GameFeatureType Feature>
bool hasOpened(Account& me) {
    return hasReached(me, Player_Power::GetFeatureOpenBattlePower(Feature));
}

}  // namespace sample
