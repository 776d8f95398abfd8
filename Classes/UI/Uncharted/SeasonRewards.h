// Shows the rewards for a score in the uncharted lands, which are paid at the end of the season.
#pragma once

#include <span>
#include <string>

#include "Classes/Data/StaticDB_Uncharted.h"

class BaseFrame;
class D_Canvas;

// Fills "Reward_0" and "Reward_1", and hides those for which there is no reward.
void showSeasonRewards(D_Canvas* cells, std::span<const SeasonReward> rewards, BaseFrame* frame);

// Returns a score that can be won, with the percentage that pets add to it: "300 (+5%)".
std::string scoreText(int score);
