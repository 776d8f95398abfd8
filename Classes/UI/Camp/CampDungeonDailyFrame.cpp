#include "Classes/UI/Camp/CampDungeonDailyFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {

const std::string TakeButton = "CanvasReceive.NormalBtn", DoubleButton = "CanvasReceive.MulripleBtn";
constexpr uint32_t TextContent = 125631;

std::string cellName(size_t i) { return "CanvasReceive.RewardCanvs" + std::to_string(i + 1); }

}  // namespace

void CampDungeonDailyFrame::_initUI() {
    FormBase::_initUI();
    for (size_t i = 0; i < Cells; ++i) m_cells[i] = get(cellName(i));
    m_takeButton = get(TakeButton);
    m_doubleButton = get(DoubleButton);
    onClick(
        "CanvasFrame", [this] { Close(); }, Silent);
    onClick(TakeButton, [this] { collect(); });
    onClick(DoubleButton, [this] {
        Close();
        // If the player agrees, `InstallCampScreens` collects the gifts.
        if (playerItemUse->CanUseItem(DoubleStamp))
            AlertFrame::Instance()->Show(AlertUseDoubleStamp, {DoubleStamp});
    });
}

void CampDungeonDailyFrame::_setText() {
    FormBase::_setText();
    setText("CanvasReceive.LabelContent", TextContent);
    setText(DoubleButton + ".Label", Texts::TakeDouble);
    setText(TakeButton + ".Label", Texts::Collect);
    setText("TipLabel", Texts::TapOutside);
}

void CampDungeonDailyFrame::_initData() {
    FormBase::_initData();
    const std::vector<Goods>& gifts = playerCamp->dailyRewards();
    for (size_t i = 0; i < Cells; ++i) {
        auto* cell = get<D_Canvas>(cellName(i));
        cell->setVisible(i < gifts.size());
        if (i >= gifts.size()) continue;
        cell->setPositionX(cellX(i, gifts.size()));
        showReward(cell, gifts[i], this);
    }
    showButtons();
}

float CampDungeonDailyFrame::cellX(size_t cell, size_t gifts) const {
    const float middle = (m_cells[0].x() + m_cells[2].x()) / 2;
    const float halfStep = (m_cells[1].x() - m_cells[0].x()) / 2;
    if (gifts == 1) return middle;
    if (gifts == 2) return cell == 0 ? middle - halfStep : middle + halfStep;
    return m_cells[cell].x();
}

// Without an item that doubles the gifts, one button is left, which is centred.
void CampDungeonDailyFrame::showButtons() {
    std::vector<ItemInfo> stamps;
    CItemMgr::Instance()->GetItemByItemType(DoubleStampKind, stamps);
    show(DoubleButton, !stamps.empty());
    const float middle = (m_takeButton.x() + m_doubleButton.x()) / 2;
    get(TakeButton)->setPositionX(stamps.empty() ? middle : m_takeButton.x());
    if (stamps.empty()) return;
    if (const T_ItemInfo* row = itemTables().GetItemDBInfo(stamps.front().id))
        setPicture(DoubleButton + ".CostCanvas.ItemImg", row->IconPath);
}

void CampDungeonDailyFrame::collect() {
    Close();
    if (playerCamp->CheckGainDailyRewardValid(Player_Camp::NoCard))
        playerCamp->GainDailyReward(Player_Camp::NoCard);
}
