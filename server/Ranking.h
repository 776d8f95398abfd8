// Rankings of players. Each feature says who has how many points on its board; the rest is the same for all.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "server/Account.h"

namespace sample {

struct Points {
    int64_t userId = 0;
    int32_t first = 0, second = 0;  // as its screen reads them
    int32_t extra = 0;              // some boards show it, too
    bool secondCounts = false;      // else the first
    int32_t counted() const { return secondCounts ? second : first; }
};
int nobilityOf(Account& player);  // his rank, from 0 on
void onRanking(RankType type, std::vector<Points> (*board)(Account& me));

}  // namespace sample
