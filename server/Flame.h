// Plays fights against flame thieves on the server. A victory counts only if the player wins here, too.
#pragma once

#include "server/UnseenFight.h"

struct MSG_RESP_FLAME_DEFEND;

namespace sample {

class Account;

// `fight` is the record that the guard's client gets.
UnseenFight flameFight(Account& guard, const MSG_RESP_FLAME_DEFEND& fight, uint32_t seed);

}  // namespace sample
