// A player's battle power, and the features that it opens.
#pragma once

#include "Classes/Logic/Player/Player_Power.h"
#include "server/Account.h"

namespace sample {

// Gives a newcomer the battle power that he lacks for another mode, and sends him a letter that names a
// mode. So he finds something new even if he builds slowly.
void unlockNextMode(Account& newcomer);
bool isBelowFirstMode(Account& newcomer);  // his battle power is too low for the nights on the hedge

// Whether the player has this battle power, or once had it: what it has opened stays open if he gets weaker.
bool hasReached(Account& me, int64_t power);
template <GameFeatureType Feature>
bool hasOpened(Account& me) {
    return hasReached(me, Player_Power::GetFeatureOpenBattlePower(Feature));
}

}  // namespace sample
