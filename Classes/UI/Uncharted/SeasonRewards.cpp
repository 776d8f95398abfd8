#include "Classes/UI/Uncharted/SeasonRewards.h"

#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

void showSeasonRewards(D_Canvas* cells, std::span<const SeasonReward> rewards, BaseFrame* frame) {
    constexpr const char* places[] = {"Reward_0", "Reward_1"};
    for (size_t i = 0; i < std::size(places); ++i) {
        const Goods reward = i < rewards.size() ? rewards[i].goods() : Goods{};
        cells->Show(places[i], reward.type);
        if (reward.type) showReward(cells->Find<D_Canvas>(places[i]), reward, frame);
    }
}

std::string scoreText(int score) {
    const int fromPets = Player_Pet::Instance()->percent(PetsUncharted);
    return fromPets ? engine::formatText("%d (+%d%%)", score, fromPets) : std::to_string(score);
}
