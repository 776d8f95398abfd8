#include "Classes/UI/Shop/PayItemAlertFrame.h"

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/WaitingRoom.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Common/Price.h"

void PayItemAlertFrame::DoPay(E_PayItemType kind, FormBase* caller) {
    const CItemMgr* items = CItemMgr::Instance();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(Megaphone);
    if (IsShow() || !item || !CItemMgr::IsPropsHouseBuilt()) return;
    if (const ADDITEM_ERROR error = items->CheckAddItemToBagValid(item->Id, 1))
        return items->ShowAddItemErrorTip(error, nullptr);
    m_kind = kind;
    m_item = item->Id;
    m_caller = caller;
    m_bMutex = !WaitingRoom::isShown();
    if (kind == PayItemFromChat) ChatFrame::Instance()->DoExpand(false);
    Show();
}

void PayItemAlertFrame::_initUI() {
    FormBase::_initUI();
    m_count.init(this, get<D_Canvas>("CanvasMain.CanvasCount"), [this] {
        showPrice(get<D_Canvas>("CanvasMain.SubMitCanvas.Price"),
                  {RewardCredits, 0, price() * m_count.count()});
    });
    onClick("CanvasMain.SubMitCanvas", [this] { buy(); });
}

void PayItemAlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::HowMany));
}

int PayItemAlertFrame::price() const {
    const T_Cash_Good_Info* good = GetCashGoodInfo(m_item);
    return good ? good->price : 0;
}

void PayItemAlertFrame::_initData() {
    FormBase::_initData();
    const CItemMgr* items = CItemMgr::Instance();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_item);
    if (!item) return;
    int most = std::max(item->StackNum - items->GetItemNumByID(m_item), 0);
    if (const T_Cash_Good_Info* good = GetCashGoodInfo(m_item))
        most = std::min(most, std::max(good->DayMax - playerItemShops->GetCashGoodBought(m_item), 1));
    setText("CanvasMain.NameLabel", uint32_t(item->NameId));
    get<D_ItemCanvas>("CanvasMain.CanvasItem")->SetItem(m_item);
    m_count.start(most);
}

void PayItemAlertFrame::buy() {
    const int total = price() * m_count.count();
    if (total <= 0) return Close(true);
    if (ownCredit() < total) {
        Close();
        return AlertFrame::Instance()->Show(AlertNoSparks, {}, dynamic_cast<FormBase*>(m_caller.get()));
    }
    RequestBuyShopItemEx(m_item, uint16_t(m_count.count()));
    back();
}

void PayItemAlertFrame::back() {
    Close();
    if (m_kind == PayItemFromChat) ChatFrame::Instance()->DoExpand(true, ChatWorld);
    closeToCaller();
}
