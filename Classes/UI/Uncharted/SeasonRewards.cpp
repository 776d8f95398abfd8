#include "Classes/UI/Uncharted/SeasonRewards.h"

#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

void showSeasonRewards(D_Canvas* cells, std::span<const SeasonReward> rewards, BaseFrame* frame) {
    for (size_t i = 0; i < 2; ++i) {
        const std::string path = i ? "Reward_1" : "Reward_0";
        const Goods reward = i < rewards.size() ? rewards[i].goods() : Goods{};
        cells->Show(path, reward.type);
        if (reward.type) showReward(cells->Find<D_Canvas>(path), reward, frame);
    }
}

std::string scoreText(int score) {
    const int more = Player_Pet::Instance()->percent(PetsUncharted);
    return more ? engine::formatText("%d (+%d%%)", score, more) : std::to_string(score);
}
