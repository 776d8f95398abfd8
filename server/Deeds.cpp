#include "server/Deeds.h"

#include "server/Account.h"
#include "server/RewardTask.h"

namespace sample {

namespace {

struct Deeds {
    std::map<Deed, int32_t> counts;
    auto fields() { return std::tie(counts); }
};

}  // namespace

void did(Account& me, Deed deed, int count) {
    me.get<Deeds>().counts[deed] += count;
    helpTasks(me, int(deed), count);
}

int done(Account& me, Deed deed) { return me.get<Deeds>().counts[deed]; }

}  // namespace sample
