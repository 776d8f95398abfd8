// The owners of all maps by their kind.
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

// The rest of OwnerKind: who owns a plan of team defence.
constexpr auto PlanOwner = OwnerKind(10);

namespace Owners {

// A mode brings its own owner from its front door. Until it does, a plain one stands in.
void on(OwnerKind kind, PlayerBase* owner);

// Null only for None.
PlayerBase* get(OwnerKind kind);
// Whose data a message brings: the signed-in player's, or those of whoever is visited or attacked.
PlayerBase* of(int64_t userId);
// Empties those of all modes: their maps are gone.
void resetModes();

}  // namespace Owners
