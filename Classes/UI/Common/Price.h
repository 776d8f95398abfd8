// What something costs, on its button or in a row: red when the player doesn't have it.
//
//     <Canvas Name="Price" … W="140" H="40" Style="base/price.xml"/>          inside of a button
//     <Canvas Name="Price" … W="180" H="60" Style="base/price_button.xml"/>   on a card that buys when it is tapped
//     enable("BuyBtn", showPrice(get<D_Canvas>("BuyBtn.Price"), {.type = RewardCredits, .amount = 50}));
#pragma once

#include "Classes/Data/RewardKinds.h"

class D_Canvas;

// Returns whether the player has enough.
bool showPrice(D_Canvas* canvas, const Goods& price);
// Returns the picture of coins for `PayMoney`, otherwise that of dew. `currency` is an `E_PayInfoType`.
const char* coinsOrDew(int currency);
