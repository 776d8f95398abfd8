// Shows the rewards of a night on the hedge or of a defeated invader, which have kinds of their own.
#pragma once

#include "Classes/Logic/Defence/Defence.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"

// Converts a reward of these kinds for `showReward`. The type is 0 for experience, which isn't stored, and
// for unknown kinds.
constexpr Goods nightGoods(int kind, int id, int amount) {
    switch (E_NightReward(kind)) {
        case NightCoins: return {RewardMoney, 0, amount};
        case NightDew: return {RewardCrystal, 0, amount};
        case NightKeepsakes: return {RewardKeepsakes, 0, amount};
        case NightSparks: return {RewardCredits, 0, amount};
        case NightRibbons: return {RewardHonor, 0, amount};
        case NightHero: return {RewardHero, amount, 1};
        case NightThing: return {RewardItem, amount, 1};
        case NightHeroSoul: return {RewardHeroSoul, id, amount};
        case NightThings: return {RewardItem, id, amount};
        case NightExperience: break;
    }
    return {0, 0, amount};
}

// Shows a reward of these kinds in a cell of base/reward.xml.
inline void showNightReward(D_Canvas* cell, int kind, int id, int amount, BaseFrame* frame) {
    const Goods goods = nightGoods(kind, id, amount);
    showReward(cell, goods, goods.type ? frame : nullptr);
    if (kind == NightExperience) cell->SetPicture("Icon", "ui/res/battle/experience.png");
}
