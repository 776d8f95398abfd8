// The owners of all maps, by kind.
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

namespace Owners {

// A mode's install function sets its owner. Until then `get` makes an owner without special functions.
void on(OwnerKind kind, PlayerBase* owner);

// Returns null only for `None`.
PlayerBase* get(OwnerKind kind);
// Returns the owner whose data a message contains: the player himself, or the player whom he visits or
// attacks.
PlayerBase* of(int64_t userId);
// Clears the owners of all modes, whose maps aren't used any more.
void resetModes();

}  // namespace Owners
