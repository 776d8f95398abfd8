// The guides that the player has been through, as his game tells.
#pragma once

#include "Classes/Logic/Guide/Guides.h"
#include "server/Account.h"

namespace sample {

bool wasGuided(Account& me, Guide guide);

}  // namespace sample
