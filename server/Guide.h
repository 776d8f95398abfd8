// The guides that the player has finished.
#pragma once

#include "Classes/Logic/Guide/Guides.h"
#include "server/Account.h"

namespace sample {

bool wasGuided(Account& me, Guide guide);

}  // namespace sample
