// Rankings of players. Each feature returns the points for its own ranking; sorting and pages are the same
// for all.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "server/Account.h"

namespace sample {

struct Points {
    int64_t userId = 0;
    int32_t first = 0, second = 0;  // see MSG_RESP_RANKINFO::Entry
    int32_t extra = 0;              // see MSG_RESP_RANKINFO::Entry
    bool secondCounts = false;      // the ranking is by `second`; false: by `first`
    int32_t counted() const { return secondCounts ? second : first; }
};
int nobilityOf(Account& player);  // the player's title, from 0
void onRanking(RankType type, std::vector<Points> (*board)(Account& me));

}  // namespace sample
