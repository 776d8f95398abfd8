// Shows the rewards of the Folk paths in reward cells.
#pragma once

#include <span>
#include <vector>

#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Common/RewardCell.h"

inline void showCampGift(D_Canvas* cell, const Goods& listed, BaseFrame* frame) {
    showReward(cell, rewardOf(CostKinds, listed), frame);
}
inline Goods goodsOf(const CampGift& gift) { return {gift.kind, gift.item, gift.amount}; }

// Shows rewards in the cells "Reward_1", "Reward_2", …
inline void showCampGifts(D_Canvas* cells, std::vector<Goods> listed, BaseFrame* frame) {
    for (Goods& gift : listed) gift = rewardOf(CostKinds, gift);
    showRewards(cells, listed, frame);
}
inline void showBossGifts(D_Canvas* cells, std::span<const CampBossGift> gifts, BaseFrame* frame) {
    std::vector<Goods> rewards;
    for (const CampBossGift& gift : gifts) rewards.push_back({gift.kind, gift.id, gift.amount});
    showRewards(cells, rewards, frame);
}
