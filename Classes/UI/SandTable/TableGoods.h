// Converts rewards and prices of the Sand Table, which has its own numbers for them, into those of the game.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"

class BaseFrame;
class D_Canvas;

// Converts a reward. Experience gets type 0, since the game has no type for it.
Goods goodsOf(const SandTableRewardResource& resource);
Goods priceOf(const SandTableGoods& goods);

// Shows a reward, and how much red ink the pets add to it.
void showFound(D_Canvas* cell, const Goods& goods, BaseFrame* frame);

// Centres the rewards of a report: the item, if there is one, and behind it the others, which are `others`
// units of the layout wide.
void centerPrizes(D_Canvas* prizes, float others);
