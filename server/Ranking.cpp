#include "server/Ranking.h"

#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/Raid.h"

namespace sample {

namespace {

std::map<RankType, std::vector<Points> (*)(Account&)>& boards() {
    static std::map<RankType, std::vector<Points> (*)(Account&)> all;
    return all;
}

void sendPage(Account& me, const MSG_REQUEST_RANKINFO& request) {  // message 1010
    const auto board = boards().find(request.type);
    if (board == boards().end()) return;
    std::vector<Points> ranks = board->second(me);
    std::stable_sort(ranks.begin(), ranks.end(),
                     [](const Points& a, const Points& b) { return a.counted() > b.counted(); });
    const auto own = std::find_if(ranks.begin(), ranks.end(),
                                  [&](const Points& points) { return points.userId == me.userId; });
    const bool isRanked = own != ranks.end();
    const int place = isRanked ? int(own - ranks.begin()) : 0;

    MSG_RESP_RANKINFO m{};
    m.type = request.type;
    m.total = int32_t(ranks.size());
    const bool wantsOwnPage = request.page < 0;
    const int page = wantsOwnPage ? place / m.EntriesAPage : request.page;
    m.page = std::clamp(page, 0, std::max(m.pages() - 1, 0));
    m.ownRank = isRanked ? place + 1 : 0;
    m.ownNobility = nobilityOf(me) + 1;
    for (const Points& points : pageOf(ranks, size_t(m.page), m.EntriesAPage)) {
        auto& entry = m.entries[m.count++];
        if (Account* player = me.world.find(points.userId)) {
            setText(entry.name, player->get<Profile>().name);
            entry.isSafe = isSafe(*player);
            if (const Club* club = clubOf(*player)) {
                setText(entry.guild, club->name);
                entry.guildMark = club->banner;
            }
        }
        entry.user = points.userId;
        entry.first = points.first;
        entry.second = points.second;
        entry.extra = points.extra;
    }
    me.send(m);
}

}  // namespace

int nobilityOf(Account& player) {
    const auto power = int32_t(player.get<Profile>().battlePower());
    const T_NobilityInfo* row = tables().GetNobilityInfoByBattlePower(power);
    return row ? row->index : 0;
}

void onRanking(RankType type, std::vector<Points> (*board)(Account& me)) { boards()[type] = board; }

void InstallRanking() { on(sendPage); }

}  // namespace sample
