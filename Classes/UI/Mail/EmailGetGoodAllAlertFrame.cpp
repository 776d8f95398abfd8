#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

namespace {
constexpr int AboveOtherWindows = 101;
constexpr size_t Columns = 5;
}  // namespace

void EmailGetGoodAllAlertFrame::_initUI() {
    FormBase::_initUI();
    layout()->ZOrder(AboveOtherWindows);
    find(m_rewards, "CanvasMain.RewardListBox");
    m_window.attach(layout(), "CanvasMain", {"SubMitCanvas"}, m_rewards);
    onClick("CanvasMain.SubMitCanvas", [this] { Close(true); });
}

void EmailGetGoodAllAlertFrame::_setText() {
    constexpr uint32_t textUnpacked = 34915;
    FormBase::_setText();
    SetTitle(GetTextInfo(textUnpacked));
    setText("CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void EmailGetGoodAllAlertFrame::InitItem(const std::vector<MailReward>& rewards) {
    Show();
    std::vector<Goods> list;
    for (const MailReward& reward : rewards) list.push_back({reward.type, reward.id, reward.count});
    m_rewards->RemoveAll();
    for (std::span<const Goods> left = list; !left.empty();) {
        const auto row = left.first(std::min(left.size(), Columns));
        auto* cells = m_rewards->Append()->Find<D_Canvas>("ListRow");
        showRewards(cells, row, this);
        centerRewards(cells);
        left = left.subspan(row.size());
    }
    m_window.fit();
}
