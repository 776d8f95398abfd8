#include "server/Guide.h"

#include "Classes/Net/NetCenter/GuideMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

constexpr int64_t bits(std::initializer_list<int> guides) {
    int64_t mask = 0;
    for (int guide : guides) mask |= int64_t(1) << guide;
    return mask;
}

struct Guides {
    explicit Guides(Account& owner) : finished(owner.userId == Newcomer ? 0 : INT64_MAX) {
        constexpr int64_t firstHour = bits({2, 3, 4, 14, 15, 16, 17, 30, 31, 32, 33, 34}),
                          lastOnes = bits({5, 11, 12, 22, 24, 49, 50, 51, 54});
        if (owner.userId == Learner) finished = firstHour;
        if (owner.userId == Climber) finished &= ~lastOnes;
    }
    int64_t finished;  // a bit for each guide that the player has finished
};

}  // namespace

bool wasGuided(Account& me, Guide guide) { return me.get<Guides>().finished & guideBit(guide); }

void InstallGuide() {
    on(+[](Account& me, const MSG_REQUEST_UPDATEGUIDE& m) { me.get<Guides>().finished = m.finished; });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.guides = owner.get<Guides>().finished; });
}

}  // namespace sample
