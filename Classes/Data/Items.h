// Items, kinds of resources, and the ranks of nobility.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

// Values of `T_ItemInfo::SellType`: what an item is sold for. Lists by this type have a `static_assert` on
// `SellTypes`.
enum E_SellType : uint8_t {
    SoldForNothing = 0,
    SoldForCoins = 1,
    SoldForDew = 2,
    SoldForRibbons = 3,
    SoldForKeepsakes = 4,
    SoldForRedInk = 5,
    SoldForBlueInk = 6,
    SellTypes
};

// Values of `T_ItemInfo::shop_unsing_limit`: what the item's button in the bag does.
enum E_BagButton : uint8_t {
    NoBagButton = 0,
    UsedInBag = 1,
    UsedElsewhere = 2,  // the button leads to the screen where the item is used
};

struct T_ItemInfo {
    uint16_t Id = 0;
    uint8_t GroupType = 0;  // an `E_ItemGroup`
    int32_t ItemType = -1;  // an `E_ItemKind`, or another number
    // `SType`: the shelf within the group, for filters in the bag. `SellType`: an `E_SellType`.
    // `shop_unsing_limit`: an `E_BagButton`. `Only` isn't used.
    uint8_t SType = 0, Quality = 0, Only = 0, SellType = 0, shop_unsing_limit = 0;
    // `StackNum`: how many a player can have. `GiftId`: its contents, if it is a parcel.
    uint16_t StackNum = 0, GiftId = 0;
    // `SellValue`: what the player gets for one piece; 0: the item can't be sold. `ShopNum`, `ShopValue`:
    // pieces and price in the shop for thanks.
    int32_t SellValue = 0, ShopNum = 0, ShopValue = 0;
    int32_t Data = 0;  // for the feature that uses the item
    // `TextId2`: a second text, such as the building that takes the item; 0: none.
    int32_t NameId = 0, TextId = 0, TextId2 = 0;
    std::string IconPath;
};

// A step in which the bag can be enlarged.
struct T_BagGridInfo {
    uint8_t Id = 0;
    uint16_t Name = 0;      // cells in the bag
    uint16_t CostCash = 0;  // credits; 0 for cells that all players have
};

// A row of ResTip.xml: the name, description and icon of a resource or of another value.
struct PlayerResInfo {
    uint16_t Id = 0;  // for a resource, its `Resource::Kind`
    std::string Comment, Icon;
    int32_t NameID = 0, Tip = 0;  // texts
};

// A feature that the list of ranks shows beside a rank.
struct T_GameFeature {
    int32_t TitleID = 0, Comment = 0;  // texts
    std::string ComIcon;
    std::vector<int32_t> Reward;  // resources that it gives, as pictures
};

struct T_NobilityGiftPackage {
    int32_t GiftName = 0, Price = 0;
    std::vector<RewardInfo> goods;
};

struct T_NobilityInfo {
    uint8_t index = 0;  // from 0
    int32_t Might = 0;  // battle power that the rank needs
    // `RankId`: its name. `Might_Rank`: its value in arenas; the player with the higher one has the
    // difference as an advantage. `Num`: the percentage that the list of ranks shows for it.
    int32_t RankId = 0, Num = 0, Might_Rank = 0;
    // Credits, ribbons and keepsakes that the rank pays each day.
    int32_t Cash = 0, Honor = 0, Shard = 0;
    // `GoblinAdd`: percent more of what a goblin brings. `LeagueHeroHP`, `LeagueHeroAttack`: percent more HP
    // and attack for heroes in the league. `LeagueHeroNum`: how many heroes can fight there, if more than in
    // other modes.
    int16_t GoblinAdd = 0, LeagueHeroHP = 0, LeagueHeroAttack = 0;
    uint8_t LeagueHeroNum = 0;
    std::string Icon, Icon1;                     // `Icon1`: its number as a picture
    std::vector<T_GameFeature> features;         // two at most
    std::vector<T_NobilityGiftPackage> package;  // the rank's gift package; can be empty
};
