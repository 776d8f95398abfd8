// Kinds of costs and rewards. Some tables and messages have other numbers for the same kinds: three of these
// lists are translated here.
#pragma once

#include <algorithm>
#include <span>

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
    // `GetPlayerRes` doesn't know these, but they have icons that explain them.
    GuildPower = 16,
    GuildWealth = 18,
    OwnPledges = 19,
};
}

// Kinds of costs, of a goblin's offers and of rewards of camp dungeons.
enum E_CostType : int32_t {
    CostMoney = 1,
    CostCrystal = 2,
    CostHonor = 3,
    CostKeepsakes = 4,
    CostMerit = 5,
    CostBlueEssence = 6,
    CostRedEssence = 7,
    CostScore = 8,
    CostItem = 9,
    CostCredits = 10,
};

// A kind of reward, and its number in another list. Below is a table for each of these lists.
struct RewardKind {
    E_RewardType ours;
    uint8_t listed;
};
using RewardKinds = std::span<const RewardKind>;

constexpr RewardKind ResourceKinds[] = {
    {RewardMoney, Resource::Coins},         {RewardCrystal, Resource::Dew},
    {RewardHonor, Resource::Ribbons},       {RewardKeepsakes, Resource::Keepsakes},
    {RewardMerit, Resource::Thanks},        {RewardRedEssence, Resource::RedInk},
    {RewardBlueEssence, Resource::BlueInk}, {RewardScore, Resource::Receipts},
    {RewardCredits, Resource::Sparks},      {RewardPledges, Resource::GuildPoints},
};
constexpr RewardKind CostKinds[] = {
    {RewardMoney, CostMoney},
    {RewardCrystal, CostCrystal},
    {RewardHonor, CostHonor},
    {RewardKeepsakes, CostKeepsakes},
    {RewardItem, CostItem},
    {RewardMerit, CostMerit},
    {RewardRedEssence, CostRedEssence},
    {RewardBlueEssence, CostBlueEssence},
    {RewardScore, CostScore},
    {RewardCredits, CostCredits},
};
// What an item contains.
constexpr RewardKind ItemListKinds[] = {
    {RewardMoney, 1},       {RewardCrystal, 2},  {RewardHonor, 3},   {RewardKeepsakes, 4},
    {RewardHero, 5},        {RewardItem, 6},     {RewardMerit, 7},   {RewardRedEssence, 8},
    {RewardBlueEssence, 9}, {RewardScore, 11},   {RewardPetEgg, 12}, {RewardHeroSoul, 13},
    {RewardPet, 14},        {RewardCredits, 15},
};

// Returns the number that one of our types has in another list; 0 if it has none.
constexpr int listedKind(RewardKinds kinds, int type) {
    const auto kind = std::ranges::find(kinds, type, &RewardKind::ours);
    return kind != kinds.end() ? kind->listed : 0;
}
// Translates an entry of another list into our types. The type is 0 if it is unknown.
constexpr Goods rewardOf(RewardKinds kinds, Goods listed) {
    const auto kind = std::ranges::find(kinds, listed.type, &RewardKind::listed);
    listed.type = kind != kinds.end() ? kind->ours : 0;
    return listed;
}
// Returns the `Resource::Kind` of a cost; 0 for an item or an unknown type.
constexpr int resourceOfCost(int type) { return listedKind(ResourceKinds, rewardOf(CostKinds, {type}).type); }
