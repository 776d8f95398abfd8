// Collects the numbers of `MSG_RESP_PLAYERBATTLENUMINFO`, from which the game shows how many tries a player
// has left in some modes.
#pragma once

#include "Classes/Net/TasksRecords.h"
#include "server/Account.h"

namespace sample {

using TriesLeft = MSG_RESP_PLAYERBATTLENUMINFO;
// A feature calls this when it is installed. `fill` writes the feature's number into the message.
void inTriesLeft(void (*fill)(Account& me, TriesLeft& m));

}  // namespace sample
