// Lists the contents of gifts as `Goods` with an `E_RewardType`.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"

struct MSG_RESP_GETITEMGIFT;
struct T_Gift;

std::vector<Goods> rewardsOf(const T_Gift& gift);
std::vector<Goods> rewardsOf(const MSG_RESP_GETITEMGIFT& opened);  // in the order in which they are shown
