#include "server/Deeds.h"

#include <algorithm>
#include <map>

#include "server/Account.h"
#include "server/RewardTask.h"
#include "server/SoulArms.h"

namespace sample {

namespace {

struct Deeds {
    std::map<Deed, int32_t> counts;
    auto fields() { return std::tie(counts); }
};

}  // namespace

void did(Account& me, Deed deed, int count) {
    me.get<Deeds>().counts[deed] += count;
    advanceTasks(me, int(deed), count);  // the tasks on the Notice Board
    constexpr Deed victories[] = {Deed::Raid, Deed::Stage, Deed::Night, Deed::HeroBattle, Deed::LeagueBattle};
    if (std::ranges::count(victories, deed)) giveWhetstones(me, count);
}

int done(Account& me, Deed deed) { return me.get<Deeds>().counts[deed]; }

}  // namespace sample
