#include "server/Costs.h"

#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "server/Bag.h"
#include "server/Purse.h"

namespace sample {

namespace {

constexpr int NoResource = -1;
int moneyOf(const Goods& cost) {
    constexpr int money[] = {NoResource, Coins,  Dew,     Sparks, Ribbons,
                             Keepsakes,  Thanks, BlueInk, RedInk, Receipts};
    return money[resourceOfCost(cost)];
}

}  // namespace

bool payAll(Account& me, std::span<const Goods> costs) {
    std::map<Money, int64_t> due;
    std::map<uint16_t, int> items;
    for (const Goods& cost : costs) {
        if (cost.type == CostItem)
            items[uint16_t(cost.id)] += cost.amount;
        else if (moneyOf(cost) == NoResource)
            return false;
        else
            due[Money(moneyOf(cost))] += cost.amount;
    }
    Purse& purse = me.get<Purse>();
    for (const auto& [money, kind] : {std::pair(Coins, 1), {Dew, 2}})
        if (const int64_t missing = due[money] - purse[money]; missing > 0) {
            due[money] -= missing;
            due[Sparks] += Player::ProduceExchange(int32_t(missing), kind);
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
