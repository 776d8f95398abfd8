// What the sand table gives and takes, in its own numbers, as rewards and prices of the game.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"

class BaseFrame;
class D_Canvas;

// Experience isn't one: type 0.
Goods goodsOf(const SandTableRewardResource& resource);
Goods priceOf(const SandTableGoods& goods);

// With what the pets add to it.
void showFound(D_Canvas* cell, const Goods& goods, BaseFrame* frame);

// The prizes of a report in the middle: what was found, where there is something, and behind it the others, which are
// so many units of the layout wide.
void centerPrizes(D_Canvas* prizes, float others);
