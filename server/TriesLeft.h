// The numbers of tries that a player has left today, for the page with ways to get stronger.
#pragma once

#include "Classes/Net/TasksRecords.h"
#include "server/Account.h"

namespace sample {

using TriesLeft = MSG_RESP_PLAYERBATTLENUMINFO;
// `fill` sets the number of a feature.
void inTriesLeft(void (*fill)(Account& me, TriesLeft& m));

}  // namespace sample
