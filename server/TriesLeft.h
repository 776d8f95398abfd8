// How many tries a player has left today in each mode, or has used up in some, for the page with ways to get
// stronger. `MSG_RESP_PLAYERBATTLENUMINFO` lists them.
#pragma once

#include "Classes/Net/TasksRecords.h"
#include "server/Account.h"

namespace sample {

using TriesLeft = MSG_RESP_PLAYERBATTLENUMINFO;
// `fill` sets the number of a feature.
void inTriesLeft(void (*fill)(Account& me, TriesLeft& m));

}  // namespace sample
