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
constexpr int InARow = 8;

// The contents of a chest that are listed: no heroes, pledges or pet eggs, and pets only for golden chests.
std::vector<T_MultiPveReward> rows(bool golden) {
    std::vector<T_MultiPveReward> shown;
    for (const T_MultiPveReward& row : teamTables().multiPveRewards(golden)) {
        if (row.kind < RewardMoney || row.kind == RewardHero ||
            row.kind > (golden ? RewardPet : RewardHeroSoul))
            continue;
        shown.push_back(row);
    }
    return shown;
}
}  // namespace

void MultiPveRewardFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::AllPrizes));
    setText("TipLabel", TextMayHold);
}

std::vector<Goods> MultiPveRewardFrame::rewards(bool golden) {
    std::vector<Goods> goods;
    for (const T_MultiPveReward& row : rows(golden)) goods.push_back({row.kind, row.id, 0});
    return goods;
}

void MultiPveRewardFrame::_initData() {
    FormBase::_initData();
    const std::vector<Goods> goods = rewards(true);
    const auto offers = rows(true);
    auto* list = get<D_ListBox>("ListBoxItem");
    list->Build((int(goods.size()) + InARow - 1) / InARow);
    for (int i = 0; i < list->Count(); ++i) {
        const auto from = goods.begin() + i * InARow;
        showRewards(list->Data(i), {from, std::min(from + InARow, goods.end())}, this);
        for (int j = 0; j < InARow && size_t(i * InARow + j) < offers.size(); ++j)
            list->Data(i)->SetPicture(engine::formatText("Reward_%d.Ground", j + 1),
                                      offers[size_t(i * InARow + j)].rarity == CoopReward::Rare
                                          ? "ui/res/SmashEgg/egg_1_bk.png"
                                          : "ui/res/SmashEgg/egg_2_bk.png");
    }
}

void MultiPveRewardFrame::_closeClickEvt(D_Control*) {
    Close();
    MultiBattleFrame::Instance()->ShowFrame();
}
