// Kinds of costs and rewards. Several tables and messages use other numbers for the same kinds: the lists
// below translate them.
#pragma once

#include <algorithm>
#include <array>

#include "Classes/Data/Goods.h"

enum E_RewardType : int32_t {
    RewardMoney = 1,
    RewardCrystal = 2,
    RewardHonor = 3,
    RewardKeepsakes = 4,
    RewardItem = 5,
    RewardMerit = 6,
    RewardRedEssence = 7,
    RewardBlueEssence = 8,
    RewardScore = 9,
    RewardCredits = 10,
    RewardHeroSoul = 11,  // id: the hero's kind
    RewardHero = 12,
    RewardPet = 13,
    RewardPledges = 14,
    RewardPetEgg = 15,
};

// The numbers of resources in their own table and on screens.
namespace Resource {
enum Kind : uint8_t {
    Coins = 1,
    Dew = 2,
    Sparks = 3,
    Ribbons = 4,
    Keepsakes = 5,
    Thanks = 6,
    BlueInk = 7,
    RedInk = 8,
    Receipts = 9,
    SoulArmsPoints = 11,
    GuildPoints = 51,
};
}
// Types in lists of costs and gifts, which have their own numbers. The others are only read by
// `resourceOfCost`.
enum E_CostType { CostMoney = 1, CostCrystal = 2, CostItem = 9 };
// Returns the resource for such a type; 0 for an item or an unknown type.
constexpr int resourceOfCost(int type) {
    using namespace Resource;
    constexpr uint8_t all[] = {0,       Coins,  Dew,      Ribbons, Keepsakes, Thanks,
                               BlueInk, RedInk, Receipts, 0,       Sparks};
    return type > 0 && size_t(type) < std::size(all) ? all[type] : 0;
}

// The numbers of another list, in the order of E_RewardType; 0 for kinds that it doesn't have.
using RewardKinds = std::array<uint8_t, 16>;
constexpr RewardKinds ResourceKinds{0, 1, 2, 4, 5, 0, 6, 8, 7, 9, 3, 0, 0, 0, 51, 0};
constexpr RewardKinds ItemListKinds{0, 1, 2, 3, 4, 6, 7, 8, 9, 11, 15, 13, 5, 14, 0, 12};
// Translates an entry of another list into our types. The type is 0 if it is unknown.
constexpr Goods rewardOf(const RewardKinds& kinds, Goods listed) {
    const auto kind = std::find(kinds.begin() + 1, kinds.end(), listed.type);
    listed.type = listed.type && kind != kinds.end() ? int32_t(kind - kinds.begin()) : 0;
    return listed;
}
// Returns the number that one of our types has in another list; 0 if it has none.
constexpr int listedKind(const RewardKinds& kinds, int type) {
    return type > 0 && size_t(type) < kinds.size() ? kinds[size_t(type)] : 0;
}
