// The themes of the wishing well, with the items that can be wished for, and the prices of wishes.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Table.h"

struct T_WishingWellItem {
    // `Type`: 1 and 2 items, 3 pieces of a hero's keepsake. `Mark`: its number in messages, unique in the
    // theme. `BaseNum`: the amount on a card.
    uint8_t Type = 0, Mark = 0, BaseNum = 0;
    // `PropId`: the item. `SoulId`: the hero. `Limit`: the lowest and the highest battle power for which the
    // catalogue lists the wish; 0: no limit.
    uint16_t PropId = 0, SoulId = 0, Limit[2] = {};
};

struct T_WishingWellTheme {
    uint8_t Id = 0, ItemNum = 0;  // `ItemNum`: how many of its wishes are normal ones
    int32_t Text1 = 0;            // id of the text about its wishes
    std::vector<T_WishingWellItem> items;
};

struct WishingWellTable {
    static constexpr uint8_t ChosenTheme = 3;  // the theme from whose catalogue the player chooses his wishes
    Table<T_WishingWellTheme, uint8_t> themes;
    // `wishesPerTheme`: how many wishes a theme allows. `secondPrice`, `thirdPrice`: prices in Wishing
    // Pennies, the latter also of all further wishes; the first wish is free.
    uint8_t wishesPerTheme = 0, secondPrice = 0, thirdPrice = 0;
    uint16_t version = 0;  // sent with requests, so that the server knows which wishes the game has

    const T_WishingWellTheme* GetWishingWellTheme(uint8_t type) const { return themes.find(type); }
    const T_WishingWellItem* GetWishingWellItem(uint8_t type, uint8_t mark) const;
    uint8_t GetWishingPropNum(int32_t draw) const;  // the next wish's price in pennies; `draw`: wishes so far
};
const WishingWellTable& wishingWellTable();
