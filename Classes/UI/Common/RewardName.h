// What a reward is called; empty for what nobody knows.
#pragma once

#include <string>

#include "Classes/Data/Goods.h"

std::string rewardName(const Goods& reward);
