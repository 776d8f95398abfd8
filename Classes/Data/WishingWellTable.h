// The themes of the wishing well, with the items that can be wished for, and the prices of wishes.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Table.h"

struct T_WishingWellItem {
    uint8_t Type = 0, Mark = 0, BaseNum = 0;
    uint16_t PropId = 0, SoulId = 0, Limit[2] = {};
};

struct T_WishingWellTheme {
    uint8_t Id = 0, ItemNum = 0;
    int32_t Text1 = 0;
    std::vector<T_WishingWellItem> items;
};

struct WishingWellTable {
    Table<T_WishingWellTheme, uint8_t> themes;
    uint8_t wishesPerTheme = 0, secondPrice = 0, thirdPrice = 0;
    uint16_t version = 0;

    const T_WishingWellTheme* GetWishingWellTheme(uint8_t type) const { return themes.find(type); }
    const T_WishingWellItem* GetWishingWellItem(uint8_t type, uint8_t mark) const;
    uint8_t GetWishingPropNum(int32_t draw) const;
};
const WishingWellTable& wishingWellTable();
