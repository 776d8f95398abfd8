// Which guides the player has finished.
#include "server/Feature.h"
#include "server/Records.h"

namespace sample {

namespace {

struct Guides {
    explicit Guides(Account& owner) : finished(owner.userId == Newcomer ? 0 : INT64_MAX) {}
    int64_t finished;
};

}  // namespace

void InstallGuide() {
    on(1021, [](Account& me, const Message& m) { me.get<Guides>().finished = number<int64_t>(m, 16); });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.guides = owner.get<Guides>().finished; });
}

}  // namespace sample
