#include "server/Rewards.h"

#include "Classes/Data/RewardKinds.h"
#include "server/Bag.h"
#include "server/Heroes.h"

namespace sample {

std::optional<Money> moneyOf(int rewardType) {
    switch (E_RewardType(rewardType)) {
        case RewardMoney: return Coins;
        case RewardCrystal: return Dew;
        case RewardHonor: return Ribbons;
        case RewardKeepsakes: return Keepsakes;
        case RewardMerit: return Thanks;
        case RewardRedEssence: return RedInk;
        case RewardBlueEssence: return BlueInk;
        case RewardScore: return Receipts;
        case RewardCredits: return Sparks;
        case RewardPledges: return GuildPoints;
        case RewardItem:
        case RewardHeroSoul:
        case RewardHero:
        case RewardPet:
        case RewardPetEgg: break;
    }
    return {};
}

bool has(Account& me, const Goods& cost) {
    if (cost.type == RewardItem) return countOf(me, uint16_t(cost.id)) >= cost.amount;
    const auto money = moneyOf(cost.type);
    return cost.amount <= 0 || (money && me.get<Purse>()[*money] >= cost.amount);
}

bool take(Account& me, const Goods& cost) {
    if (cost.amount <= 0) return true;
    if (cost.type == RewardItem) return take(me, uint16_t(cost.id), cost.amount);
    const auto money = moneyOf(cost.type);
    return money && pay(me, *money, cost.amount);
}

void give(Account& me, const Goods& reward) {
    if (reward.type == RewardItem) return put(me, uint16_t(reward.id), reward.amount);
    if (reward.type == RewardHeroSoul) return put(me, keepsakeOf(reward.id), reward.amount);
    if (const auto money = moneyOf(reward.type)) earn(me, *money, reward.amount);
}

}  // namespace sample
