// Items, kinds of resources, and the ranks of nobility.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

struct T_ItemInfo {
    uint16_t Id = 0;
    uint8_t GroupType = 0;  // 3 inscriptions, 5 runes
    int32_t ItemType = -1;
    uint8_t SType = 0, Quality = 0, Only = 0, SellType = 0, shop_unsing_limit = 0;
    uint16_t StackNum = 0, GiftId = 0;
    int32_t SellValue = 0, ShopNum = 0, ShopValue = 0;
    int32_t Data = 0;  // for the feature that uses the item
    int32_t NameId = 0, TextId = 0, TextId2 = 0;
    std::string IconPath;
};

// A step in which the bag can be enlarged.
struct T_BagGridInfo {
    uint8_t Id = 0;
    uint16_t Name = 0;      // cells in the bag
    uint16_t CostCash = 0;  // credits; 0 for cells that all players have
};

// The name, description and icon of a resource.
struct PlayerResInfo {
    uint16_t Id = 0;
    std::string Comment, Icon;
    int32_t NameID = 0, Tip = 0;  // texts
};

struct T_GameFeature {
    int32_t TitleID = 0, Comment = 0;  // texts
    std::string ComIcon;
    std::vector<int32_t> Reward;
};

struct T_NobilityGiftPackage {
    int32_t GiftName = 0, Price = 0;
    std::vector<RewardInfo> goods;
};

struct T_NobilityInfo {
    uint8_t index = 0;
    int32_t Might = 0;  // battle power that the rank needs
    int32_t RankId = 0, Num = 0, Might_Rank = 0;
    int32_t Cash = 0, Honor = 0, Shard = 0;  // rewards
    int16_t GoblinAdd = 0, LeagueHeroHP = 0, LeagueHeroAttack = 0;
    uint8_t LeagueHeroNum = 0;
    std::string Icon, Icon1;
    std::vector<T_GameFeature> features;         // features that open with this rank: two at most
    std::vector<T_NobilityGiftPackage> package;  // the rank's gift package; can be empty
};
