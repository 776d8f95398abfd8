// Rankings of players. Features return the points of theirs; sorting and pages are done here.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "server/Account.h"

namespace sample {

// A player in a ranking. What the three values are is different in each one: see MSG_RESP_RANKINFO::Entry.
struct Points {
    int64_t userId = 0;
    int32_t first = 0, second = 0, extra = 0;
    bool secondCounts = false;  // the ranking is by `second`; false: by `first`
    int32_t counted() const { return secondCounts ? second : first; }
};
// Sets the function that returns the players of a ranking, which `me` has requested. They are then sorted by
// their points; of players with equal points the first stays ahead.
void onRanking(RankType type, std::vector<Points> (*board)(Account& me));
int nobilityOf(Account& player);  // the player's title, from 0

}  // namespace sample
