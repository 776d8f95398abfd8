// Costs and rewards by their kinds, and what other lists call the same kinds.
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

// The player's resources, as their table and the screens number them.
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
// What costs and gifts number in a third way. 0: a thing, or unknown.
constexpr int resourceOfCost(int type) {
    using namespace Resource;
    constexpr uint8_t all[] = {0,       Coins,  Dew,      Ribbons, Keepsakes, Thanks,
                               BlueInk, RedInk, Receipts, 0,       Sparks};
    return type > 0 && size_t(type) < std::size(all) ? all[type] : 0;
}

// How other lists number the same kinds: theirs by ours, 0 for what they don't have.
using RewardKinds = std::array<uint8_t, 16>;
constexpr RewardKinds ResourceKinds{0, 1, 2, 4, 5, 0, 6, 8, 7, 9, 3, 0, 0, 0, 51, 0};
constexpr RewardKinds ItemListKinds{0, 1, 2, 3, 4, 6, 7, 8, 9, 11, 15, 13, 5, 14, 0, 12};
// An entry of such a list as a reward; of type 0 when the kind is unknown.
constexpr Goods rewardOf(const RewardKinds& kinds, Goods listed) {
    const auto kind = std::find(kinds.begin() + 1, kinds.end(), listed.type);
    listed.type = listed.type && kind != kinds.end() ? int32_t(kind - kinds.begin()) : 0;
    return listed;
}
// A reward's type as such a list has it.
constexpr int listedKind(const RewardKinds& kinds, int type) {
    return type > 0 && size_t(type) < kinds.size() ? kinds[size_t(type)] : 0;
}
