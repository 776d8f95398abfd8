// Ranks by battle power: a box every day, and a basket for each rank, once.
#include <algorithm>

#include "server/Feature.h"

namespace sample {

namespace {

// What the ranks need; see the table of ranks, whose rows pay by their number.
constexpr uint32_t powers[] = {0, 2'000, 5'000, 8'000, 12'000, 16'000, 20'000, 30'000, 45'000, 70'000};
constexpr int Baskets[] = {2, 3, 4, 5, 7};  // ranks that have one

struct Rank {
    double nextBox = 0;
    uint64_t bought = 0;  // bit n: the basket of rank n
    auto fields() { return std::tie(nextBox, bought); }
};

int rankOf(Account& me) {
    return int(std::upper_bound(std::begin(powers), std::end(powers), me.get<Profile>().battlePower()) -
               std::begin(powers));
}

void openBox(Account& me, const MsgHead&) {  // 1037
    Rank& rank = me.get<Rank>();
    if (now() >= rank.nextBox) {
        const int number = rankOf(me) - 1;
        earn(me, Sparks, 10 * number);
        earn(me, Ribbons, 200 * number);
        earn(me, Keepsakes, 5 * number);
        rank.nextBox = midnight();
    }
    me.send(answer(1038, 1));
}

void sellBasket(Account& me, const MSG_REQUEST_VALUE& m) {  // 1065
    struct MSG_RESP_BUYNOBILITYGIFT {                       // 1066
        MsgHead head;
        uint32_t result;
        uint64_t bought;
    };
    Rank& rank = me.get<Rank>();
    const int number = m.value;
    const bool has = std::find(std::begin(Baskets), std::end(Baskets), number) != std::end(Baskets);
    const bool may =
        has && number <= rankOf(me) && !(rank.bought >> number & 1) && pay(me, Sparks, 100 * number);
    if (may) {
        rank.bought |= uint64_t(1) << number;
        put(me, 203, number);
        put(me, 51, number);
        earn(me, Coins, 20'000 * number);
    }
    me.send(MSG_RESP_BUYNOBILITYGIFT{{sizeof(MSG_RESP_BUYNOBILITYGIFT), 1066}, !may, rank.bought});
}

}  // namespace

void InstallNobility() {
    on(1037, openBox);
    on(1065, sellBasket);
    eachStep([](Account& me) {
        Rank& rank = me.get<Rank>();
        if (!rank.nextBox || now() < rank.nextBox) return;
        rank.nextBox = 0;
        me.send(answer(1038, 0));
    });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const Rank& rank = owner.get<Rank>();
        m.nobilityAwardTaken = now() < rank.nextBox;
        m.nobilityGifts = rank.bought;
    });
}

}  // namespace sample
