// Ranks by battle power: a daily box with rewards, and gifts, which some ranks can buy once.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/NobilityMessages.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

// What a player has got for his ranks.
struct Rank {
    double nextBox = 0;   // when he can open the next box; 0: now
    uint64_t bought = 0;  // bit n: the gift of rank n, from 1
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

void sellGift(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1065
    Rank& rank = me.get<Rank>();
    const int32_t number = m.value;  // number of the rank, from 1
    const T_NobilityInfo* row = number > 0 ? tables().GetNobilityInfo(number - 1) : nullptr;
    const bool isReached = row && row->index <= rankOf(me).index;
    const bool isForSale = isReached && !row->package.empty() && !(rank.bought >> number & 1);
    const bool isSold = isForSale && pay(me, Sparks, row->package[0].Price);
    if (isSold) {
        rank.bought |= uint64_t(1) << number;
        for (const Goods& goods : row->package[0].goods) give(me, goods);
    }
    me.send(MSG_RESP_BUYNOBILITYGIFT{.result = !isSold, .bought = rank.bought});
}

}  // namespace

void InstallNobility() {
    on(1037, openBox);
    on(1065, sellGift);
    eachStep([](Account& me) {  // on a new day, the box can be opened again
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
