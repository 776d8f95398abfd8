// The ranking of friends in the partner's edition. On these servers, the friends are all simulated players.
#include <algorithm>

#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "server/Feature.h"

namespace sample {

static void rankFriends(Account& me, const MSG_REQUEST_FRIENDRANK& request) {
    std::vector<Account*> all{&me};
    for (const PlayerStart& simulated : World::simulatedPlayers())
        all.push_back(me.world.find(simulated.userId));
    std::ranges::stable_sort(all, std::greater{},
                             [](Account* player) { return player->get<Profile>().battlePower(); });
    MSG_RESP_FRIENDRANK m{{}};
    const size_t perPage = std::size(m.friends);
    m.pages = uint8_t((all.size() + perPage - 1) / perPage);
    m.page = std::min(request.page, uint8_t(m.pages - 1));
    m.ownRank = int32_t(std::ranges::find(all, &me) - all.begin()) + 1;
    for (Account* player : pageOf(all, m.page, perPage)) {
        m.platforms[m.count] = m.FirstAndroid;
        auto& entry = m.friends[m.count++];
        entry.userId = player->userId;
        entry.battlePower = int32_t(player->get<Profile>().battlePower());
        setText(entry.name, player->get<Profile>().name);
    }
    me.send(m);
}

void InstallPartnerRanks() { on(rankFriends); }

}  // namespace sample
