#include "Classes/UI/Activity/SmashEggRewardFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/Activities.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextAllGoods = 1924, TextGoodsTakeTurns = 1925, TextSomePrizesAreRare = 34786 };

constexpr size_t InRow = 8;
constexpr struct {
    uint32_t title, tip;
} texts[] = {{Texts::AllPrizes, TextSomePrizesAreRare}, {TextAllGoods, TextGoodsTakeTurns}};
static_assert(std::size(texts) == PoolOfGoods + 1);  // in the order of `E_SmashEggRewardFrame`
}  // namespace

void SmashEggRewardFrame::Show(std::span<const AC_Reward_Info> rewards, BaseFrame* caller,
                               E_SmashEggRewardFrame kind) {
    m_rewards.clear();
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
    m_list->Build(int((m_rewards.size() + InRow - 1) / InRow));
    show("MainCanvas.LabelLoading", m_rewards.empty());
    for (int row = 0; row < m_list->Count(); ++row)
        for (size_t i = 0; i < InRow; ++i) {
            const size_t at = size_t(row) * InRow + i;
            auto* cell = m_list->Data(row)->Find<D_Canvas>(engine::formatText("CanvasItem_%d", int(i) + 1));
            cell->setVisible(at < m_rewards.size());
            if (at >= m_rewards.size()) continue;
            cell->Show("Bkg", m_rewards[at].mark == RareInPool);
            showReward(cell->Find<D_Canvas>("Reward"), goodsOf(m_rewards[at]), this);
        }
}

void SmashEggRewardFrame::_closeClickEvt(D_Control*) {
    g_bDoShowFrame = m_caller;
    Close(false);
    g_bDoShowFrame = false;
    if (m_caller) m_caller->ShowFrame();
}
