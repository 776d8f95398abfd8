// The layouts that players bring to team defences.
#pragma once

#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "server/Account.h"

namespace sample {

struct DefencePlan {
    bool brought = false;  // false: `planOf` invents a layout
    TeamDefendBuilding layout{};
};

// The player's layout, with what games don't send: the values of the heroes, and the levels of the buildings.
// Simulated players have a small one.
TeamDefendBuilding planOf(Account& owner);
// The pets and heirlooms of the heroes on the layout's porches.
TeamDefendHelpers helpersOf(Account& owner, const TeamDefendBuilding& plan);
// Stores a layout, without buildings that overlap, don't fit, or exceed the number allowed of their kind.
void bring(Account& me, const TeamDefendBuilding& plan);
bool hasHouse(const TeamDefendBuilding& plan);  // whether it has a building that isn't a wall

}  // namespace sample
