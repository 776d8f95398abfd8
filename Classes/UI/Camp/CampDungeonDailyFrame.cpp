#include "Classes/UI/Camp/CampDungeonDailyFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Camp/CampRewards.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "engine/base/FormatText.h"

namespace {

constexpr const char *TakeButton = "CanvasReceive.NormalBtn", *DoubleButton = "CanvasReceive.MulripleBtn";
enum : uint32_t { TextContent = 125631 };

std::string cellName(size_t i) { return engine::formatText("CanvasReceive.RewardCanvs%d", int(i + 1)); }

}  // namespace

void CampDungeonDailyFrame::_initUI() {
    FormBase::_initUI();
    for (size_t i = 0; i < std::size(m_cells); ++i) m_cells[i] = get(cellName(i));
    m_takeButton = get(TakeButton);
    m_doubleButton = get(DoubleButton);
    onClick(
        "CanvasFrame", [this] { Close(); }, Silent);
    onClick(TakeButton, [this] { collect(Player_Camp::NoCard); });
    onClick(DoubleButton, [this] {
        Close();
        if (playerItemUse->CanUseItem(DoubleStamp))
            AlertFrame::Instance()->Show(AlertUseDoubleStamp, {DoubleStamp});
    });
}

void CampDungeonDailyFrame::_setText() {
    FormBase::_setText();
    setText("CanvasReceive.LabelContent", TextContent);
    setText("CanvasReceive.MulripleBtn.Label", Texts::TakeDouble);
    setText("CanvasReceive.NormalBtn.Label", Texts::Collect);
    setText("TipLabel", Texts::TapOutside);
}

void CampDungeonDailyFrame::_initData() {
    FormBase::_initData();
    const std::vector<CampGift>& gifts = playerCamp->dailyRewards();
    for (size_t i = 0; i < std::size(m_cells); ++i) {
        auto* cell = get<D_Canvas>(cellName(i));
        cell->setVisible(i < gifts.size());
        // One or two rewards are centred.
        const float middle = (m_cells[0].x() + m_cells[2].x()) / 2,
                    step = (m_cells[1].x() - m_cells[0].x()) / 2;
        cell->setPositionX(gifts.size() == 1   ? middle
                           : gifts.size() == 2 ? middle + (i ? step : -step)
                                               : m_cells[i].x());
        if (i < gifts.size()) showCampGift(cell, goodsOf(gifts[i]), this);
    }
    std::vector<ItemInfo> cards;
    CItemMgr::Instance()->GetItemByItemType(DoubleStampKind, cards);
    show(DoubleButton, !cards.empty());
    const float between = (m_takeButton.x() + m_doubleButton.x()) / 2;
    get(TakeButton)->setPositionX(cards.empty() ? between : m_takeButton.x());
    if (cards.empty()) return;
    if (const T_ItemInfo* card = itemTables().GetItemDBInfo(cards.front().id))
        setPicture("CanvasReceive.MulripleBtn.CostCanvas.ItemImg", card->IconPath);
}

void CampDungeonDailyFrame::collect(int card) {
    Close();
    if (playerCamp->CheckGainDailyRewardValid(card)) playerCamp->GainDailyReward(card);
}
