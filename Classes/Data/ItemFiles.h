// Data files about items, read when they are first needed: contents of gifts, goods of the item shops, and
// items that stand for a hero.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/RewardKinds.h"

struct T_ItemInfo;

// One of the contents of a gift.
struct T_GiftInfo {
    int32_t GiftType = 0;  // an `E_GiftType`
    uint16_t id = 0;       // of the item, hero or pet; not used for resources
    int16_t Num = 0;
};

// What a parcel contains, and how it is opened.
struct T_Gift {
    bool Whether = false;  // whether several can be opened at once
    // How many cells gifts take in the bag at most: `Unchanged` for the first gift, `Change` for each further
    // gift.
    int32_t Unchanged = 0, Change = 0;
    int32_t Herospace = 0, Eggspace = 0;  // room needed for heroes and pet eggs, for each gift
    bool Openbag = false;                 // whether the player can see the contents before he opens it
    uint8_t Tiptype = 0;                  // see `givesOnlyOne`
    std::vector<T_GiftInfo> contents;
    bool givesOnlyOne() const { return Tiptype == 1; }  // only one of the contents is given, by chance
};

// `gift`: the item's `GiftId`. Returns null for an unknown one.
const T_Gift* GetGiftInfo(uint16_t gift);
const T_Gift* giftIn(const T_ItemInfo& item);  // null if the item isn't a parcel

// An article of the shop for thanks, or of the one for receipts.
struct T_Goods_Info {
    uint8_t count = 1;  // per purchase
    int32_t price = 0;  // for one piece
};

// An article for credits.
struct T_Cash_Good_Info {
    int32_t price = 0, NameId = 0, TextId = 0;
    int32_t DayMax = 0;  // how many a player can buy in a day
    std::string Icon;
};

// An article of the guild's shop.
struct T_Consortia_Good_Info {
    // The player pays `pledges` and `points` (`Resource::GuildPoints`); 0: none. `limit`: how many he can buy
    // in a day.
    int32_t id = 0, pledges = 0, points = 0, limit = 0;
    int32_t building = 0;  // the level of the guild's shop from which it is sold
    ItemInfo item;
};

struct ItemShopFile {
    bool scoreShopLimited = false;                  // whether each item can be bought only once
    std::map<uint16_t, T_Goods_Info> scoreShop;     // for receipts, by item
    std::map<uint16_t, T_Cash_Good_Info> cashShop;  // for credits, by item
    std::map<int32_t, T_Consortia_Good_Info> guildShop;
};
const ItemShopFile& itemShopFile();
// Return null for unknown goods.
const T_Cash_Good_Info* GetCashGoodInfo(uint16_t item);
const T_Consortia_Good_Info* GetConsortiaGoodInfo(int32_t id);

// Ids of the items that stand for heroes, by the hero's kind.
const std::map<uint16_t, uint16_t>& heroProps();
