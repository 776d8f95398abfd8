// The guides that the player has finished.
#pragma once

#include "Classes/Logic/Guide/Guides.h"
#include "server/Account.h"

namespace sample {

// Whether the player has finished the guide, or didn't need it.
bool wasGuided(Account& me, Guide guide);

}  // namespace sample
