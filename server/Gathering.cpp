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
    if (!building || !(isA(*building, HouseKind::PennyMill) || isA(*building, HouseKind::DewPress))) return;
    const Money kind = isA(*building, HouseKind::PennyMill) ? Coins : Dew;
    const int32_t fits = std::clamp(roomFor(me, kind) - me.get<Purse>()[kind], 0, building->stored);
    building->stored -= fits;
    me.send(MSG_RESP_GAINRESBUILDING{{}, m.value, building->stored});
    earn(me, kind, fits);
    if (kind == Dew) did(me, Deed::GatherDew, fits);
}

struct GiftBags {
    uint8_t sold = 0;  // a bit for each gift bag that was sold
};

// Each gift bag of the shop is sold once.
void buyGiftBag(Account& me, int32_t bag) {
    constexpr int bagsOfDew = 5;
    uint8_t& sold = me.get<GiftBags>().sold;
    const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(ShopBaskets);
    if (!shelf || bag < 1 || bag > MostBaskets || sold >> (bag - 1) & 1) return;
    for (const T_PayData& entry : shelf->entries) {
        if (entry.kind != T_PayData::GiftBag || entry.id != bag) continue;
        if (!pay(me, Sparks, int64_t(entry.price))) return;
        sold = uint8_t(sold | 1 << (bag - 1));
        put(me, SurpriseParcel, int(entry.amount));
        put(me, BagOfDew, bagsOfDew);
        return me.send(MSG_RESP_FILLSTORAGECREDIT{{}, sold});
    }
}

void fillStore(Account& me, const MSG_REQUEST_FILLSTORAGECREDIT& m) {
    if (m.kind == FillBasket) return buyGiftBag(me, m.amount);
    if (m.kind != FillCoins && m.kind != FillDew) return;
    const bool coins = m.kind == FillCoins;
    const Money kind = coins ? Coins : Dew;
    const int32_t room = roomFor(me, kind) - me.get<Purse>()[kind];
    if (m.amount < 1 || m.amount > room) return;
    if (!pay(me, Sparks, Player::ProduceExchange(m.amount, coins ? Resource::Coins : Resource::Dew))) return;
    earn(me, kind, m.amount);
    me.send(MSG_RESP_FILLSTORAGECREDIT{{}, me.get<GiftBags>().sold});
}

}  // namespace

int32_t roomFor(Account& me, Money kind) {
    int32_t room = 0;
    for (const Building& store : me.get<Town>().buildings)
        if (const T_BuildLvlInfo* level = levelOf(store);
            level && isA(store, kind == Coins ? HouseKind::CoinCellar : HouseKind::DewCistern))
            room += level->Resources_Stored;
    return room;
}

void produce(Account& me) {
    Town& town = me.get<Town>();
    for (Building& mill : town.buildings) {
        const T_BuildLvlInfo* level = levelOf(mill);
        if (!level || level->Resource_Productivity <= 0) continue;
        double& counted = town.counted.emplace(mill.id, now()).first->second;
        const double each = ms(Hour) / level->Resource_Productivity;
        const auto made = int64_t((now() - counted) / each);
        counted += double(made) * each;
        mill.stored = int32_t(
            std::max<int64_t>(std::min<int64_t>(mill.stored + made, level->Resources_Stored), mill.stored));
    }
}

void InstallGathering() {
    on(1319, gather);
    on(fillStore);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.shopStatus = owner.get<GiftBags>().sold; });
}

}  // namespace sample
