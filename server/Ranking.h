// Rankings of players. Features return the points of theirs; sorting and pages are done here.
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
