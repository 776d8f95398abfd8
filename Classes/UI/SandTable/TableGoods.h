// Rewards and prices of the Sand Table, which has its own numbers for them. The reports of its battles, and of
// those in the uncharted lands, show their rewards with these functions.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"

class BaseFrame;
class D_Canvas;
class Effects;

// Return `Goods` whose type is an `E_RewardType`. Experience gets type 0, since the game has no type for it.
Goods goodsOf(const SandTableRewardResource& resource);
Goods priceOf(const SandTableGoods& goods);

// Shows a reward, and how much red ink the pets add to it. `frame` explains the reward when it is tapped.
void showFound(D_Canvas* cell, const Goods& goods, BaseFrame* frame);

// --- Reports: `prizes` contains "PropRewardCanvas" for an item, and "ResourceRewardCanvas" for other rewards
// Shows the item with an effect. An unknown item, such as 0, hides its canvas.
void showWonItem(D_Canvas* prizes, ItemInfo item, Effects& effects, BaseFrame* frame);
// Centres both canvases, or without an item, only the one for other rewards. `othersWidth`: the width that
// these other rewards fill, in units of the layout.
void centerPrizes(D_Canvas* prizes, float othersWidth);
