// What a player does in a battle, where the servers fight it again: message 4603 comes from every such mode, and says of
// none that it is meant. Each of them hears it, and knows by itself whether its battle runs.
#pragma once

#include "Classes/Net/NetCenter/BattleMessages.h"

namespace sample {

class Account;

void onOperations(void (*hear)(Account& me, const MSG_REQUEST_CLIENT_OPERATION& batch));

}  // namespace sample
