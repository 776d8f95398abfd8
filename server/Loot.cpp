// What a raid takes from a town, and how much of it the raider gets.
#include <algorithm>
#include <utility>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "server/Barracks.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/Town.h"

namespace sample {

namespace {

// The currency that is made in a building, if any.
std::optional<Money> madeIn(const Building& house) {
    if (isA(house, HouseKind::PennyMill)) return Coins;
    if (isA(house, HouseKind::DewPress)) return Dew;
    return std::nullopt;
}

// How much of a currency can still be robbed, after `missing` was taken: `lootShareIn` limits the share,
// whatever the raiders' games report.
int32_t stillToTake(Account& owner, Money kind, int32_t missing) {
    int64_t there = owner.get<Purse>()[kind] + missing;
    for (const Building& house : owner.get<Town>().buildings)
        if (madeIn(house) == kind) there += house.stored;
    return int32_t(std::max<int64_t>(there * lootShareIn(owner) / AllLoot - missing, 0));
}

// What raiders have taken from a player since midnight: a tenth of his money at most. `soldiers` counts those
// whom they have killed: half of his soldiers at most.
struct TakenToday {
    int64_t day = -1;
    std::map<int32_t, int32_t> amounts;  // by currency
    int32_t soldiers = 0;
    auto fields() { return std::tie(day, amounts, soldiers); }
};
TakenToday& takenToday(Account& player) {
    TakenToday& taken = player.get<TakenToday>();
    if (isNewDay(taken.day)) {
        taken.amounts.clear();
        taken.soldiers = 0;
    }
    return taken;
}

}  // namespace

void loseAtHome(Account& owner, int32_t yard, uint16_t soldier) {
    int32_t& fallen = takenToday(owner).soldiers;
    const int left = owner.get<Barracks>().total();
    if (fallen >= left) return;  // half of the soldiers are dead
    ++fallen;
    loseSoldier(owner, yard, soldier);
}

// Pets add to the bonus only in towns of players, real or simulated.
int lootBonus(Account& me) {
    const Raid& raid = me.get<Raid>();
    int percent = raid.enemy ? habitOf(me, PetsPlunder) : 0;
    for (auto [id, times] : raid.buffs)
        if (const T_BuffInfo* buff = tables().GetBuffInfo(id)) percent += buff->ResourcesAddition;
    return percent;
}

std::optional<Money> lootKindIn(const Building& house) {
    if (isA(house, HouseKind::CoinCellar)) return Coins;
    if (isA(house, HouseKind::DewCistern)) return Dew;
    return madeIn(house);
}

std::pair<Money, int32_t> robHouse(Account& owner, const Building& house, int32_t amount) {
    const std::optional<Money> kind = lootKindIn(house);
    if (!kind) return {Coins, 0};
    // `house` may be a copy from the start of the battle: the loot is taken from the owner's present town.
    Building* mill = madeIn(house) ? owner.get<Town>().find(house.id) : nullptr;
    int32_t& there = mill ? mill->stored : owner.get<Purse>()[*kind];
    amount = std::clamp(amount, 0, std::max(there, 0));
    if (!isSimulated(owner.userId)) {
        int32_t& missing = takenToday(owner).amounts[*kind];
        amount = std::min(amount, stillToTake(owner, *kind, missing));
        missing += amount;
    }
    there -= amount;
    return {*kind, amount};
}

// Takes money from the town, and gives it to the raider as far as his stores have space.
void rob(Account& me, int32_t house, int32_t amount) {
    Raid& raid = me.get<Raid>();
    Account* enemy = me.world.find(raid.enemy);  // null in dungeons
    Building* from = raid.house(house);
    const std::optional<Money> kind = from ? lootKindIn(*from) : std::nullopt;
    if (!kind || !raid.begun || !raid.robs()) return;
    // A town that could be robbed at the start can be robbed to the end, even if its player logs in: the
    // raider's game isn't told.
    if (enemy && isSafe(*enemy) && !raid.lasts()) return;
    int32_t& missing = raid.missing[*kind];
    amount = std::clamp(amount, 0, enemy ? stillToTake(*enemy, *kind, missing) : from->stored);
    if (enemy)
        amount = robHouse(*enemy, *from, amount).second;
    else
        from->stored -= amount;
    // Money is reported in small amounts. The bonus is computed from their sum, so that no part of it is lost
    // by rounding.
    const auto withBonus = [percent = 100 + lootBonus(me)](int64_t robbed) { return robbed * percent / 100; };
    const int64_t before = withBonus(missing);
    missing += amount;
    const int64_t gain = withBonus(missing) - before;
    int32_t& mine = me.get<Purse>()[*kind];
    const int32_t room = std::max(capacityFor(me, *kind) - mine, 0);
    const auto stored = int32_t(std::min<int64_t>(room, gain));
    if (stored > 0) spendDungeonAttempt(me);
    mine += stored;
    (*kind == Coins ? raid.money : raid.crystal) += stored;
}

void tellCoinsAndDew(Account& me) {
    for (Money kind : {Coins, Dew}) earn(me, kind, 0);
}

std::vector<Goods> leftToRob(Account& me) {
    int32_t coins = 0, dew = 0;
    for (const Building& house : me.get<Raid>().houses)
        if (const std::optional<Money> kind = lootKindIn(house))
            (*kind == Coins ? coins : dew) += house.stored;
    return {{.type = RewardMoney, .amount = coins}, {.type = RewardCrystal, .amount = dew}};
}

int32_t lootShareIn(Account& town) {
    constexpr int weak = 14;  // up to this level
    const bool isWeak = isSimulated(town.userId) && town.get<Profile>().level <= weak;
    return isWeak ? AllLoot / 4 : UsualLoot;
}

bool isSafe(Account& town) {
    const bool hasBegun = !town.get<Profile>().device.empty();
    if (!isSimulated(town.userId) && (town.isReachable() || !hasBegun)) return true;
    return now() < town.get<Town>().protectedUntil;
}

std::vector<Building> townForRaiders(Account& owner) {
    std::vector<Building> houses = filledTown(owner);
    for (Money kind : {Coins, Dew}) {
        const int64_t usual = stillToTake(owner, kind, 0),
                      left = stillToTake(owner, kind, takenToday(owner).amounts[kind]);
        for (Building& house : houses)
            if (usual > 0 && lootKindIn(house) == kind) house.stored = int32_t(house.stored * left / usual);
    }
    return houses;
}

}  // namespace sample
