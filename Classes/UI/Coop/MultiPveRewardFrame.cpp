#include "Classes/UI/Coop/MultiPveRewardFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextMayHold = 34932 };
constexpr size_t RewardsInARow = 8;

enum Chest { PlainChest, GoldenChest };

// Returns the contents of a chest that are listed: no heroes, pledges or pet eggs, and pets only for golden
// chests.
std::vector<T_MultiPveReward> listed(Chest chest) {
    const int lastKind = chest == GoldenChest ? RewardPet : RewardHeroSoul;
    std::vector<T_MultiPveReward> rewards = teamTables().multiPveRewards(chest == GoldenChest);
    std::erase_if(rewards, [=](const T_MultiPveReward& reward) {
        return reward.kind < RewardMoney || reward.kind > lastKind || reward.kind == RewardHero;
    });
    return rewards;
}

std::vector<Goods> goodsOf(const std::vector<T_MultiPveReward>& rewards) {
    std::vector<Goods> goods;
    for (const T_MultiPveReward& reward : rewards) goods.push_back({.type = reward.kind, .id = reward.id});
    return goods;
}

}  // namespace

void MultiPveRewardFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::AllPrizes));
    setText("TipLabel", TextMayHold);
}

std::vector<Goods> MultiPveRewardFrame::plainRewards() { return goodsOf(listed(PlainChest)); }

void MultiPveRewardFrame::_initData() {
    FormBase::_initData();
    const std::vector<T_MultiPveReward> rewards = listed(GoldenChest);
    const std::vector<Goods> goods = goodsOf(rewards);
    auto* list = get<D_ListBox>("ListBoxItem");
    list->Build(int((rewards.size() + RewardsInARow - 1) / RewardsInARow));
    for (int row = 0; row < list->Count(); ++row) {
        const size_t first = size_t(row) * RewardsInARow;
        const size_t count = std::min(RewardsInARow, rewards.size() - first);
        D_Canvas* cells = list->Data(row);
        showRewards(cells, std::span(goods).subspan(first, count), this);
        for (size_t i = 0; i < count; ++i)
            cells->SetPicture(engine::formatText("Reward_%d.Ground", int(i) + 1),
                              rewards[first + i].rarity == CoopReward::Rare ? "ui/res/SmashEgg/egg_1_bk.png"
                                                                            : "ui/res/SmashEgg/egg_2_bk.png");
    }
}

void MultiPveRewardFrame::_closeClickEvt(D_Control*) {
    Close();
    MultiBattleFrame::Instance()->ShowFrame();
}
