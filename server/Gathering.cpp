// What mills and presses make, and the cellars and cisterns that hold it.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Town.h"

namespace sample {

namespace {

// What doesn't fit stays in the building.
void gather(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1319
    produce(me);
    Building* building = me.get<Town>().find(m.value);
    if (!building) return;
    const bool isMill = isA(*building, HouseKind::PennyMill);
    if (!isMill && !isA(*building, HouseKind::DewPress)) return;
    const Money kind = isMill ? Coins : Dew;
    const int32_t fits = std::clamp(capacityFor(me, kind) - me.get<Purse>()[kind], 0, building->stored);
    building->stored -= fits;
    me.send(MSG_RESP_GAINRESBUILDING{.building = m.value, .left = building->stored});
    earn(me, kind, fits);
    if (kind == Dew) did(me, Deed::GatherDew, fits);
}

// The gift baskets of the shop, each of which a player can buy once.
struct GiftBags {
    uint8_t sold = 0;  // a bit for each basket, by id
};

void buyBasket(Account& me, int32_t id) {
    constexpr int bagsOfDew = 5;
    if (id < 1 || id > MostBaskets) return;
    const auto bit = uint8_t(1 << (id - 1));
    uint8_t& sold = me.get<GiftBags>().sold;
    const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(ShopBaskets);
    if (!shelf || sold & bit) return;
    for (const T_PayData& basket : shelf->entries) {
        if (basket.kind != T_PayData::GiftBag || basket.id != id) continue;
        if (!pay(me, Sparks, int64_t(basket.price))) return;
        sold |= bit;
        put(me, SurpriseParcel, int(basket.amount));
        put(me, BagOfDew, bagsOfDew);
        return me.send(MSG_RESP_FILLSTORAGECREDIT{.status = sold});
    }
}

void fillStore(Account& me, const MSG_REQUEST_FILLSTORAGECREDIT& m) {
    if (m.kind == FillBasket) return buyBasket(me, m.amount);
    if (m.kind != FillCoins && m.kind != FillDew) return;
    const bool coins = m.kind == FillCoins;
    const Money kind = coins ? Coins : Dew;
    const int32_t room = capacityFor(me, kind) - me.get<Purse>()[kind];
    if (m.amount < 1 || m.amount > room) return;
    if (!pay(me, Sparks, Player::ProduceExchange(m.amount, coins ? Resource::Coins : Resource::Dew))) return;
    earn(me, kind, m.amount);
    me.send(MSG_RESP_FILLSTORAGECREDIT{.status = me.get<GiftBags>().sold});
}

}  // namespace

int32_t capacityFor(Account& me, Money kind) {
    const HouseKind stores = kind == Coins ? HouseKind::CoinCellar : HouseKind::DewCistern;
    int32_t capacity = 0;
    for (const Building& building : me.get<Town>().buildings)
        if (const T_BuildLvlInfo* level = levelOf(building); level && isA(building, stores))
            capacity += level->Resources_Stored;
    return capacity;
}

void produce(Account& me) {
    Town& town = me.get<Town>();
    for (Building& mill : town.buildings) {
        const T_BuildLvlInfo* level = levelOf(mill);
        if (!level || level->Resource_Productivity <= 0) continue;
        double& counted = town.counted.emplace(mill.id, now()).first->second;
        const double timeForOne = ms(Hour) / level->Resource_Productivity;
        const auto made = int64_t((now() - counted) / timeForOne);
        counted += double(made) * timeForOne;
        // A mill may already hold more than its level allows, which isn't lost.
        const int32_t most = std::max(level->Resources_Stored, mill.stored);
        mill.stored = int32_t(std::min<int64_t>(mill.stored + made, most));
    }
}

void InstallGathering() {
    on(1319, gather);
    on(fillStore);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.shopStatus = owner.get<GiftBags>().sold; });
}

}  // namespace sample
