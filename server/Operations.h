// The player's operations in battles that the servers simulate. Message 4603 is the same for all such modes:
// each of them gets it, also during a battle of another mode.
#pragma once

#include "Classes/Net/NetCenter/BattleMessages.h"

namespace sample {

class Account;

using OperationsHandler = void (*)(Account& me, const MSG_REQUEST_CLIENT_OPERATION& batch);
void onOperations(OperationsHandler handler);

}  // namespace sample
