// Ranks by battle power: a daily box with rewards, and baskets, which some ranks can buy once.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/NobilityMessages.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

struct Rank {
    double nextBox = 0;
    uint64_t bought = 0;  // bit n: the basket of rank n, from 1
    auto fields() { return std::tie(nextBox, bought); }
};

const T_NobilityInfo& rankOf(Account& me) {
    return *tables().GetNobilityInfoByBattlePower(int32_t(me.get<Profile>().battlePower()));
}

void openBox(Account& me) {  // message 1037
    Rank& rank = me.get<Rank>();
    if (now() >= rank.nextBox) {
        const T_NobilityInfo& row = rankOf(me);
        earn(me, Sparks, row.Cash);
        earn(me, Ribbons, row.Honor);
        earn(me, Keepsakes, row.Shard);
        rank.nextBox = midnight();
    }
    me.send(MSG_RESP_GAINNOBILITYAWARD{.taken = 1});
}

void sellBasket(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1065
    Rank& rank = me.get<Rank>();
    // Ranks count from 1 here.
    const T_NobilityInfo* row = m.value > 0 ? tables().GetNobilityInfo(m.value - 1) : nullptr;
    const bool may = row && !row->package.empty() && row->index <= rankOf(me).index &&
                     !(rank.bought >> m.value & 1) && pay(me, Sparks, row->package[0].Price);
    if (may) {
        rank.bought |= uint64_t(1) << m.value;
        for (const Goods& gift : row->package[0].goods) give(me, gift);
    }
    me.send(MSG_RESP_BUYNOBILITYGIFT{.result = !may, .bought = rank.bought});
}

}  // namespace

void InstallNobility() {
    on(1037, openBox);
    on(1065, sellBasket);
    eachStep([](Account& me) {
        Rank& rank = me.get<Rank>();
        if (!rank.nextBox || now() < rank.nextBox) return;
        rank.nextBox = 0;
        me.send(MSG_RESP_GAINNOBILITYAWARD{.taken = 0});
    });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const Rank& rank = owner.get<Rank>();
        m.nobilityAwardTaken = now() < rank.nextBox;
        m.nobilityGifts = rank.bought;
    });
}

}  // namespace sample
