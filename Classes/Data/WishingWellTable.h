// The themes of the wishing well, with the items that can be wished for, and the prices of wishes.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Table.h"

// A wish for an item, or for pieces of a hero's keepsake.
struct T_WishingWellItem {
    uint8_t Type = 0;     // 1 and 2: an item, 3: pieces
    uint8_t Mark = 0;     // its number in messages, unique in the theme
    uint8_t BaseNum = 0;  // the amount on a card
    uint16_t PropId = 0;  // the item
    uint16_t SoulId = 0;  // the hero
    // The lowest and the highest battle power for which the catalogue lists the wish; 0: no limit.
    uint16_t Limit[2] = {};
};

struct T_WishingWellTheme {
    uint8_t Id = 0;
    uint8_t ItemNum = 0;  // how many of its wishes can be made from the start
    int32_t Text1 = 0;    // id of the text about its wishes
    std::vector<T_WishingWellItem> items;
};

struct WishingWellTable {
    static constexpr uint8_t ChosenTheme = 3;  // the theme from whose catalogue the player chooses his wishes
    Table<T_WishingWellTheme, uint8_t> themes;
    uint8_t wishesPerTheme = 0;  // how many wishes a theme allows
    // Prices of the second and the third wish, in Wishing Pennies. The first wish is free, and each wish
    // after the third costs as much as the third.
    uint8_t secondPrice = 0, thirdPrice = 0;
    uint16_t version = 0;  // sent with requests, so that the server knows which wishes the game has

    // These return null for an unknown theme or wish.
    const T_WishingWellTheme* GetWishingWellTheme(uint8_t theme) const { return themes.find(theme); }
    const T_WishingWellItem* GetWishingWellItem(uint8_t theme, uint8_t mark) const;
    // Returns the price of the next wish after `wishes` wishes, in pennies.
    uint8_t GetWishingPropNum(int32_t wishes) const;
};

const WishingWellTable& wishingWellTable();
