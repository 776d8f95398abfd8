// Shows the rewards of a night on the hedge or of a defeated invader, which have kinds of their own.
#pragma once

#include "Classes/Logic/Defence/Defence.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"

// Converts a reward whose type is an `E_NightReward`, for `showReward`. The new type is 0 for experience,
// which isn't stored, and for unknown kinds.
constexpr Goods nightGoods(const Goods& reward) {
    const int id = reward.id, amount = reward.amount;
    switch (E_NightReward(reward.type)) {
        case NightCoins: return {.type = RewardMoney, .amount = amount};
        case NightDew: return {.type = RewardCrystal, .amount = amount};
        case NightKeepsakes: return {.type = RewardKeepsakes, .amount = amount};
        case NightSparks: return {.type = RewardCredits, .amount = amount};
        case NightRibbons: return {.type = RewardHonor, .amount = amount};
        case NightHero: return {.type = RewardHero, .id = amount, .amount = 1};
        case NightThing: return {.type = RewardItem, .id = amount, .amount = 1};
        case NightHeroSoul: return {.type = RewardHeroSoul, .id = id, .amount = amount};
        case NightThings: return {.type = RewardItem, .id = id, .amount = amount};
        case NightExperience: break;
    }
    return {.amount = amount};
}

// Shows a reward whose type is an `E_NightReward` in a cell of base/reward.xml.
inline void showNightReward(D_Canvas* cell, const Goods& reward, BaseFrame* frame) {
    const Goods goods = nightGoods(reward);
    showReward(cell, goods, goods.type ? frame : nullptr);  // without a type, a tap has nothing to explain
    if (reward.type == NightExperience) cell->SetPicture("Icon", "ui/res/battle/experience.png");
}
