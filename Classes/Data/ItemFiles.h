// Data files about items that are read when they are first asked for: what lies in gifts, what the item shops
// sell, and which items stand for a hero.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

struct T_ItemInfo;

enum E_GiftType {
    GiftHero = 5,
    GiftItem = 6,  // or a rune
    GiftPetEgg = 12,
    GiftSoulArms = 13,
    GiftPet = 14,
};

// One thing that lies in a gift.
struct T_GiftInfo {
    int32_t GiftType = 0;
    uint16_t id = 0;
    int16_t Num = 0;
};

struct T_Gift {
    bool Whether = false;                 // several can be opened at once
    int32_t Unchanged = 0, Change = 0;    // places in the bag: for the first, and for each further one
    int32_t Herospace = 0, Eggspace = 0;  // places for heroes and pet eggs, for each
    bool Openbag = false;
    uint8_t Tiptype = 0;
    std::vector<T_GiftInfo> contents;
};

// Null for an unknown gift.
const T_Gift* GetGiftInfo(uint16_t gift);
const T_Gift* giftIn(const T_ItemInfo& item);  // null for what isn't a parcel

// What a shop asks for its goods.
struct T_Goods_Info {
    uint8_t count = 1;  // per purchase
    int32_t price = 0;  // of one
};

struct T_Cash_Good_Info {
    int32_t price = 0, NameId = 0, TextId = 0;
    int32_t DayMax = 0;
    std::string Icon;
};

struct T_Consortia_Good_Info {
    int32_t id = 0, price = 0, price2 = 0, limit = 0;
    int32_t building = 0;  // of the guild
    ItemInfo item;
};

struct ItemShopFile {
    bool scoreShopLimited = false;  // the number bought
    std::map<uint16_t, T_Goods_Info> scoreShop;
    std::map<uint16_t, T_Cash_Good_Info> cashShop;
    std::map<int32_t, T_Consortia_Good_Info> guildShop;
};
const ItemShopFile& itemShopFile();
// Null for unknown goods.
const T_Cash_Good_Info* GetCashGoodInfo(uint16_t id);
const T_Consortia_Good_Info* GetConsortiaGoodInfo(int32_t id);

// By hero.
const std::map<uint16_t, uint16_t>& heroProps();
