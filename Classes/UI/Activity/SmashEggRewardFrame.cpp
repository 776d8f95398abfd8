#include "Classes/UI/Activity/SmashEggRewardFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/Activities.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextAllGoods = 1924, TextGoodsTakeTurns = 1925, TextSomePrizesAreRare = 34786 };

// In the order of `E_SmashEggRewardFrame`.
constexpr struct {
    uint32_t title, tip;
} texts[] = {{Texts::AllPrizes, TextSomePrizesAreRare}, {TextAllGoods, TextGoodsTakeTurns}};
static_assert(std::size(texts) == PoolOfGoods + 1);

}  // namespace

void showPool(D_ListBox* list, size_t inRow, std::span<const AC_Reward_Info> rewards, BaseFrame* screen) {
    list->Build(int((rewards.size() + inRow - 1) / inRow));
    for (int row = 0; row < list->Count(); ++row)
        for (size_t i = 0; i < inRow; ++i) {
            const size_t at = size_t(row) * inRow + i;
            auto* cell = list->Data(row)->Find<D_Canvas>(engine::formatText("CanvasItem_%d", int(i) + 1));
            cell->setVisible(at < rewards.size());
            if (at >= rewards.size()) continue;
            cell->Show("Bkg", rewards[at].mark == RareInPool);
            showReward(cell->Find<D_Canvas>("Reward"), goodsOf(rewards[at]), screen);
        }
}

void SmashEggRewardFrame::Show(std::span<const AC_Reward_Info> rewards, BaseFrame* caller,
                               E_SmashEggRewardFrame kind) {
    m_rewards.clear();
    // Kinds after `RewardPet`, such as pledges, aren't listed.
    for (const AC_Reward_Info& reward : rewards)
        if (reward.kind >= RewardMoney && reward.kind <= RewardPet) m_rewards.push_back(reward);
    m_caller = caller;
    m_kind = kind;
    openOrUpdate();
}

void SmashEggRewardFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "MainCanvas.ListBoxItem");
}

void SmashEggRewardFrame::_initData() {
    FormBase::_initData();
    SetTitle(GetTextInfo(texts[m_kind].title));
    setText("MainCanvas.TipLabel", texts[m_kind].tip);
    show("MainCanvas.LabelLoading", m_rewards.empty());
    constexpr size_t inRow = 8;
    showPool(m_list, inRow, m_rewards, this);
}

void SmashEggRewardFrame::_closeClickEvt(D_Control*) {
    g_bDoShowFrame = m_caller;  // keeps notices from opening before the caller
    Close(false);
    g_bDoShowFrame = false;
    if (m_caller) m_caller->ShowFrame();
}
