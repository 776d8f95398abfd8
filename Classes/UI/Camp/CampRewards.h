// The gifts of the guardians' steps, in the cells that all screens share.
#pragma once

#include <span>

#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Common/RewardCell.h"

// What their list calls our kinds.
constexpr RewardKinds CampGiftKinds{0, 1, 2, 3, 4, 9, 5, 7, 6, 8, 10, 0, 0, 0, 0};

inline void showCampGift(D_Canvas* cell, const Goods& listed, BaseFrame* frame) {
    showReward(cell, rewardOf(CampGiftKinds, listed), frame);
}
inline Goods goodsOf(const CampGift& gift) { return {gift.kind, gift.item, gift.amount}; }
