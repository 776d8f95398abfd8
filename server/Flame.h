// Whoever stops a thief fights him here once more: a victory counts only if it was won here, too.
#pragma once

#include "server/UnseenFight.h"

struct MSG_RESP_FLAME_DEFEND;

namespace sample {

class Account;

// `fight` is what the guard's game was told.
UnseenFight flameFight(Account& guard, const MSG_RESP_FLAME_DEFEND& fight, uint32_t seed);

}  // namespace sample
