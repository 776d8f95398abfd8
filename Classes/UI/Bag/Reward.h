// One thing that is won, opened or offered: an item, a hero, a pet, an egg or a resource.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class D_Canvas;
struct MSG_RESP_GETITEMGIFT;
struct T_Gift;

struct Reward {
    int32_t type = 0;  // E_GiftType; others are resources, and so are all below 0
    uint16_t id = 0;
    int32_t count = 0;
};

std::vector<Reward> rewardsOf(const T_Gift& gift);
// In the order in which they are shown.
std::vector<Reward> rewardsOf(const MSG_RESP_GETITEMGIFT& opened);
std::string rewardPicture(const Reward& reward);
std::string rewardName(const Reward& reward);
// The cell has an "Img" and a "Num".
void showReward(D_Canvas* cell, const Reward& reward);
