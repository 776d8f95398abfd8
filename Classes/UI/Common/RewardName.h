// The name of a reward, for keepsakes that of their hero; empty if it has none.
#pragma once

#include <string>

#include "Classes/Data/Goods.h"

std::string rewardName(const Goods& reward);
