#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"

#include <algorithm>
#include <span>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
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
    onClick("CanvasMain.SubMitCanvas", &EmailGetGoodAllAlertFrame::_closeClickEvt);
}

void EmailGetGoodAllAlertFrame::_setText() {
    constexpr uint32_t textUnpacked = 34915;
    FormBase::_setText();
    SetTitle(GetTextInfo(textUnpacked));
    setText("CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void EmailGetGoodAllAlertFrame::InitItem(const std::vector<MailReward>& rewards) {
    if (!IsShow()) m_caller = FrameManager::Instance()->GetCurPopFrame();
    Show();
    std::vector<Goods> all;
    for (const MailReward& reward : rewards) all.push_back({reward.type, reward.id, reward.count});
    m_rewards->RemoveAll();
    for (size_t first = 0; first < all.size(); first += Columns) {
        auto* cells = m_rewards->Append()->Find<D_Canvas>("ListRow");
        showRewards(cells, std::span(all).subspan(first, std::min(Columns, all.size() - first)), this);
        centerRewards(cells);
    }
    m_window.fit();
}
