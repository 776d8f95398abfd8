// How often a player may still go somewhere today: the page that makes stronger shows it.
#pragma once

#include "Classes/Net/TasksRecords.h"
#include "server/Account.h"

namespace sample {

using TriesLeft = MSG_RESP_PLAYERBATTLENUMINFO;
// The feature fills in its number.
void inTriesLeft(void (*fill)(Account& me, TriesLeft& m));

}  // namespace sample
