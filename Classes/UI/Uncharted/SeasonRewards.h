// What a score in the uncharted lands brings at the end of their season.
#pragma once

#include <span>
#include <string>

#include "Classes/Data/StaticDB_Uncharted.h"

class BaseFrame;
class D_Canvas;

// "Reward_0" and "Reward_1"; they hide where there is nothing.
void showSeasonRewards(D_Canvas* cells, std::span<const SeasonReward> rewards, BaseFrame* frame);

// With what the pets add to it.
std::string scoreText(int score);
