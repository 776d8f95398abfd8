// Kinds of costs and rewards. Tables and messages number them in four ways: 7 is red ink in `E_RewardType`
// and `E_CostType`, but blue ink in `Resource::Kind`, and thanks in `E_GiftType`. Most code uses
// `E_RewardType`; the functions at the end translate the others.
#pragma once

#include <algorithm>
#include <cstdint>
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
// Whether `Goods::id` is a kind of hero for this type. Pets are heroes, too.
constexpr bool isOfHero(int type) {
    return type == RewardHeroSoul || type == RewardHero || type == RewardPet;
}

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

// Kinds of things in a parcel (`T_GiftInfo::GiftType`).
enum E_GiftType : int32_t {
    GiftCoins = 1,
    GiftDew = 2,
    GiftRibbons = 3,
    GiftKeepsakes = 4,
    GiftHero = 5,
    GiftItem = 6,  // an item or a rune
    GiftThanks = 7,
    GiftRedInk = 8,
    GiftBlueInk = 9,
    GiftReceipts = 11,
    GiftPetEgg = 12,
    GiftHeroSoul = 13,
    GiftPet = 14,
    GiftCredits = 15,
};

// --- Translation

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
// The numbers of `E_GiftType`.
constexpr RewardKind ItemListKinds[] = {
    {RewardMoney, GiftCoins},
    {RewardCrystal, GiftDew},
    {RewardHonor, GiftRibbons},
    {RewardKeepsakes, GiftKeepsakes},
    {RewardHero, GiftHero},
    {RewardItem, GiftItem},
    {RewardMerit, GiftThanks},
    {RewardRedEssence, GiftRedInk},
    {RewardBlueEssence, GiftBlueInk},
    {RewardScore, GiftReceipts},
    {RewardPetEgg, GiftPetEgg},
    {RewardHeroSoul, GiftHeroSoul},
    {RewardPet, GiftPet},
    {RewardCredits, GiftCredits},
};

// Returns the number that an `E_RewardType` has in another list; 0 if it has none.
constexpr int listedKind(RewardKinds kinds, int type) {
    const auto kind = std::ranges::find(kinds, type, &RewardKind::ours);
    return kind != kinds.end() ? kind->listed : 0;
}
// Returns an entry of another list with its `E_RewardType`; 0 if its type is unknown.
constexpr Goods rewardOf(RewardKinds kinds, Goods listed) {
    const auto kind = std::ranges::find(kinds, listed.type, &RewardKind::listed);
    listed.type = kind != kinds.end() ? kind->ours : 0;
    return listed;
}
// Returns the `Resource::Kind` of an `E_CostType`; 0 for an item or an unknown type.
constexpr int resourceOfCost(int type) {
    return listedKind(ResourceKinds, rewardOf(CostKinds, {.type = type}).type);
}
