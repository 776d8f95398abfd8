/*
 * Reacts to the message about a used or sold item by showing its outcome, and lets the player go
 * on using the same item without leaving the window. `RespUseItemInfo` opens the window or
 * refreshes the open one, picks the text, and through `offerMore` decides which of the two buttons
 * is seen. A click on the continue button asks for another use while the window stays open, so the
 * next message lands in the same place. `m_item` links these steps, and it also tells `_doClose`
 * whether there is a screen to return to.
 */
#include "Classes/UI/Bag/ItemInfoAlertFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextSoldForKeepsakes = 42032,
    TextSoldForRibbons = 42033,
    TextSoldForCoins = 42081,
    TextSoldForDew = 42082,
    TextMore = 42084,
    TextSoldForBlueInk = 42125,
    TextSoldForRedInk = 42126,
    TextSnackLost = 122001
};
// The texts after a sale, by `E_SellType`.
constexpr uint32_t soldTexts[] = {0,
                                  TextSoldForCoins,
                                  TextSoldForDew,
                                  TextSoldForRibbons,
                                  TextSoldForKeepsakes,
                                  TextSoldForRedInk,
                                  TextSoldForBlueInk};
// The table is indexed by the sell type, so its order must follow the enum. A new type without a
// text here stops the build.
static_assert(std::size(soldTexts) == SellTypes);

// Whether a part of the next Trail Snack would be lost, since the player has nearly all stamina.
// `useItemText` in Classes/Logic/Bag/Items.cpp has the same condition.
bool wouldBeWasted(const T_ItemInfo& item) {
    const UnchartedSettings* rules = StaticDB_Uncharted::Instance()->GetMightLim();
    // Reaching the limit exactly wastes nothing: with a limit of 100 and a snack worth 10, 90
    // stamina gives false and 95 gives true. Without settings there is no warning.
    return item.Id == TrailSnack && rules && Player_Uncharted::Instance()->GetSp() + item.Data > rules->AfLim;
}

}  // namespace

void ItemInfoAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasInfo.ComfirmBtn", &ItemInfoAlertFrame::_okClick, Silent);
    onClick("CanvasInfo.ContinueBtn", [this] { _moreClick(); });
    show("CanvasInfo.ContinueBtn", false);
}

void ItemInfoAlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::OneMoment));
    layout()->Find<D_Label>("CanvasInfo.ComfirmBtn.Label")->SetTextId(Texts::Ok);
}

void ItemInfoAlertFrame::RespUseItemInfo(const MSG_RESP_USEITEMINFO& m) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m.item.id);
    if (!item) return;
    // An open window just bounces and keeps its `m_from`. Otherwise the current popup is noted
    // before `Show`, while this window hasn't yet taken its place.
    if (IsShow()) {
        playBounce(layout()->GetRoot());
    } else {
        m_from = FrameManager::Instance()->GetCurPopFrame();
        Show();
    }
    m_item = m.item.id;
    SetTitle(GetTextInfo(uint32_t(item->NameId)));
    auto* tip = layout()->Find<D_Label>("CanvasInfo.TipLabel");
    if (m.result == m.Sold) {
        // A sell type beyond the table falls back to text 0 instead of reading past the end.
        const uint32_t text = item->SellType < std::size(soldTexts) ? soldTexts[item->SellType] : 0;
        tip->SetText(formatText(GetTextInfo(text), int64_t(item->SellValue) * m.item.count));
        offerMore(0);
    } else if (m.result == m.OneUsed || m.result == m.SeveralUsed) {
        // The bag's count changes only after this message.
        const int left = CItemMgr::Instance()->GetItemNumByID(m_item) - m.item.count;
        // With 5 in the bag and 1 used by this message, 4 are left. Pieces alone don't suffice:
        // `CheckUseItemValid` must also return 0, its value for "no error". The warning about lost
        // stamina replaces the description only when another use is possible.
        const bool canUseMore = left > 0 && playerItemUse->CheckUseItemValid(m_item) == 0;
        tip->SetText(canUseMore && wouldBeWasted(*item) ? formatText(GetTextInfo(TextSnackLost), left)
                                                        : GetItemDesc(m_item, m.item.count));
        offerMore(canUseMore ? left : 0);
    }
}

// Exactly one of the two buttons is visible afterwards, since `left > 0` and `left < 1` exclude
// each other. Touch is switched along with visibility.
void ItemInfoAlertFrame::offerMore(int left) {
    auto* button = layout()->Find<D_Canvas>("CanvasInfo.ContinueBtn");
    button->setVisible(left > 0);
    button->SetTouchEnable(left > 0);
    button->Find<D_Image>("ImgBkg")->SetGray(false);
    button->Find<D_Label>("Label")->SetText(formatText(GetTextInfo(TextMore), left));
    layout()->Find("CanvasInfo.ComfirmBtn")->setVisible(left < 1);
}

void ItemInfoAlertFrame::_moreClick() {
    // Checks again, because the player's state may have changed since the button was offered. On
    // an error this window closes first, and the alert goes to the bag's screen.
    if (int error = playerItemUse->CheckUseItemValid(m_item)) {
        Close();
        return playerItemUse->AlertUseItemError(error, BagFrame::Instance());
    }
    FunctionHelp::useAtOnce(m_item, this);
}

void ItemInfoAlertFrame::_doClose() {
    FormBase::_doClose();
    // Returns to the previous screen, unless another one takes the place of this window.
    if (!std::exchange(m_item, 0) || g_bDoShowFrame) return;
    // `m_from` is a weak reference, so it is null if that screen is gone or there was none. The
    // bag is then opened instead, but just in the main city.
    if (BaseFrame* from = m_from.get())
        from->ShowFrame();
    else if (GameLogic::Instance()->GetState() == StateMainCity)
        BagFrame::Instance()->newShow();
}
