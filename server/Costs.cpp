#include "server/Costs.h"

#include <map>
#include <optional>
#include <utility>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "server/Bag.h"
#include "server/Purse.h"

namespace sample {

namespace {

std::optional<Money> moneyOf(const Goods& cost) {
    switch (Resource::Kind(resourceOfCost(cost.type))) {
        case Resource::Coins: return Coins;
        case Resource::Dew: return Dew;
        case Resource::Sparks: return Sparks;
        case Resource::Ribbons: return Ribbons;
        case Resource::Keepsakes: return Keepsakes;
        case Resource::Thanks: return Thanks;
        case Resource::BlueInk: return BlueInk;
        case Resource::RedInk: return RedInk;
        case Resource::Receipts: return Receipts;
        case Resource::SoulArmsPoints:
        case Resource::GuildPoints:
        case Resource::GuildPower:
        case Resource::GuildWealth:
        case Resource::OwnPledges: break;  // no costs
    }
    return {};
}

}  // namespace

bool payAll(Account& me, std::span<const Goods> costs) {
    std::map<Money, int64_t> due;
    std::map<uint16_t, int> items;
    for (const Goods& cost : costs) {
        if (cost.type == CostItem)
            items[uint16_t(cost.id)] += cost.amount;
        else if (const auto money = moneyOf(cost))
            due[*money] += cost.amount;
        else
            return false;
    }
    Purse& purse = me.get<Purse>();
    for (const auto& [money, resource] : {std::pair(Coins, Resource::Coins), {Dew, Resource::Dew}})
        if (const int64_t missing = due[money] - purse[money]; missing > 0) {
            due[money] -= missing;
            due[Sparks] += Player::ProduceExchange(int32_t(missing), resource);
        }
    for (auto [money, amount] : due)
        if (purse[money] < amount) return false;
    for (auto [item, count] : items)
        if (countOf(me, item) < count) return false;
    for (auto [money, amount] : due) pay(me, money, amount);
    for (auto [item, count] : items) take(me, item, count);
    return true;
}

}  // namespace sample
