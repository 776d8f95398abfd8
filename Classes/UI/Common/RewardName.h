// The name of a reward; empty for unknown ones.
#pragma once

#include <string>

#include "Classes/Data/Goods.h"

std::string rewardName(const Goods& reward);
