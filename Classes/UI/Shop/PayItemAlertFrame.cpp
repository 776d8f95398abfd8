#include "Classes/UI/Shop/PayItemAlertFrame.h"

#include <algorithm>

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

namespace {

// The price of one megaphone.
int price() {
    const T_Cash_Good_Info* good = GetCashGoodInfo(Megaphone);
    return good ? good->price : 0;
}

}  // namespace

void PayItemAlertFrame::DoPay(E_PayItemType from, FormBase* caller) {
    if (IsShow() || !itemTables().GetItemDBInfo(Megaphone)) return;
    if (!CItemMgr::IsPropsHouseBuilt()) return;  // `IsPropsHouseBuilt` has told the player what he lacks
    const CItemMgr* bag = CItemMgr::Instance();
    if (const ADDITEM_ERROR error = bag->CheckAddItemToBagValid(Megaphone, 1))
        return bag->ShowAddItemErrorTip(error, nullptr);
    m_from = from;
    m_caller = caller;
    m_bMutex = !WaitingRoom::isShown();  // an open waiting room stays open
    if (from == PayItemFromChat) ChatFrame::Instance()->DoExpand(false);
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

void PayItemAlertFrame::_initData() {
    FormBase::_initData();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(Megaphone);
    if (!item) return;
    int most = std::max(item->StackNum - CItemMgr::Instance()->GetItemNumByID(Megaphone), 0);
    // If the player has bought all megaphones of the day, he can still choose one, which the servers refuse.
    if (const T_Cash_Good_Info* good = GetCashGoodInfo(Megaphone))
        most = std::min(most, std::max(good->DayMax - playerItemShops->GetCashGoodBought(Megaphone), 1));
    setText("CanvasMain.NameLabel", uint32_t(item->NameId));
    get<D_ItemCanvas>("CanvasMain.CanvasItem")->SetItem(Megaphone);
    m_count.start(most);
}

void PayItemAlertFrame::buy() {
    const int total = price() * m_count.count();
    if (total <= 0) return Close(true);
    if (ownCredit() < total) {
        Close();
        return AlertFrame::Instance()->Show(AlertNoSparks, {}, dynamic_cast<FormBase*>(m_caller.get()));
    }
    RequestBuyShopItemEx(Megaphone, uint16_t(m_count.count()));
    back();
}

void PayItemAlertFrame::back() {
    Close();
    if (m_from == PayItemFromChat) ChatFrame::Instance()->DoExpand(true, ChatWorld);
    closeToCaller();
}
