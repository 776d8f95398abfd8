// Which guides the player has finished.
#include "server/Feature.h"
#include "server/Records.h"

namespace sample {

namespace {

struct Guides {
    explicit Guides(Account& owner) : finished(owner.userId == Newcomer ? 0 : INT64_MAX) {
        constexpr int firstHour[] = {2, 3, 4, 14, 15, 16, 17, 30, 31, 32, 33, 34};
        if (owner.userId != Learner) return;
        finished = 0;
        for (int guide : firstHour) finished |= int64_t(1) << guide;
    }
    int64_t finished;  // a bit for each
};

}  // namespace

void InstallGuide() {
    on(1021, [](Account& me, const Message& m) { me.get<Guides>().finished = number<int64_t>(m, 16); });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.guides = owner.get<Guides>().finished; });
}

}  // namespace sample
