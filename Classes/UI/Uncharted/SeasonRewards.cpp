#include "Classes/UI/Uncharted/SeasonRewards.h"

#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

void showSeasonRewards(D_Canvas* cells, std::span<const SeasonReward> rewards, BaseFrame* frame) {
    // The kinds of rewards, by the `type` in the table. The servers pay them by a list of their own, `purses`
    // in server/Uncharted.cpp. A type that isn't here is hidden.
    constexpr int32_t kinds[] = {RewardBlueEssence, RewardKeepsakes, RewardRedEssence, RewardMerit,
                                 RewardScore};
    for (size_t i = 0; i < 2; ++i) {
        const std::string path = i ? "Reward_1" : "Reward_0";
        const bool known = i < rewards.size() && rewards[i].type < std::size(kinds);
        cells->Show(path, known);
        if (known)
            showReward(cells->Find<D_Canvas>(path), {kinds[rewards[i].type], 0, rewards[i].amount}, frame);
    }
}

std::string scoreText(int score) {
    const int more = Player_Pet::Instance()->percent(PetsUncharted);
    return more ? engine::formatText("%d (+%d%%)", score, more) : std::to_string(score);
}
