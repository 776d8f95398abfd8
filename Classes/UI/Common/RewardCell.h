// The common cell for a reward.
//
//     <Canvas Name="Reward_1" … W="92" H="92" Style="base/reward.xml"/>
//     showReward(row->Find<D_Canvas>("Reward_1"), {.type = RewardItem, .id = item, .amount = 3}, this);
//
// If a list numbers the kinds of rewards in another way, a table converts them (RewardKinds.h):
//
//     showReward(cell, rewardOf(ItemListKinds, {.type = kind, .id = id, .amount = amount}));
#pragma once

#include <span>
#include <string>

#include "Classes/Data/RewardKinds.h"

class BaseFrame;
class D_Canvas;

// What a cell shows of a reward, besides its amount. Pictures are file names; empty: none.
struct RewardPicture {
    std::string icon;
    std::string mark;         // in the corner: a keepsake, a hero's star or awakening, an inscription's place
    std::string level;        // a number: the level of an inscription or a rune, or a hero's stars
    bool isRune = false;      // runes have a background of their own
    std::string ground = {};  // the background of a pet
};
RewardPicture pictureOf(const Goods& reward);

// Shows a reward in the cell, with its amount if that is above 0. If `frame` isn't null, a tap on the cell
// explains the reward.
void showReward(D_Canvas* cell, const Goods& reward, BaseFrame* frame = nullptr);
// Shows a prize that was just won, with a background in the colour of its quality, as in the bag.
void showPrize(D_Canvas* cell, const Goods& prize, BaseFrame* frame);
// Shows the rewards in the cells "Reward_1", "Reward_2", …, as many as `cells` contains, and hides the cells
// that are left over.
void showRewards(D_Canvas* cells, std::span<const Goods> rewards, BaseFrame* frame = nullptr);
// Moves the visible cells to the middle of their row, which may have more cells than rewards.
void centerRewards(D_Canvas* cells);
