#include "Classes/UI/Shop/ItemShopFrame.h"

#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Shop/PayAlertFrame.h"

namespace {

enum Tab { ThanksTab, ReceiptsTab };
constexpr int shops[] = {PropsShop, Best3Shop};  // by tab
enum : uint32_t {
    TextTitle = 34486,
    TextThanks = 42066,
    TextReceipts = 990735,
    TextRefreshes = 42069,
    TextAboutThanks = 34631,
    TextAboutReceipts = 34632
};

// Returns how many thanks or receipts the player has.
int balanceFor(int shop) {
    return shop == PropsShop ? GetMainPlayer()->GetMeritWealth()
                             : int(GetMainPlayer()->GetConsumptiveScore());
}

int refreshesPerDay() { return rewardTaskTables().rewardTaskUsesMax(RewardTaskTables::RefreshShop); }

}  // namespace

int ItemShopFrame::shop() const { return shops[std::max(m_tabs.selected(), 0)]; }

void ItemShopFrame::Show() { Show(PropsShop, nullptr); }

void ItemShopFrame::ShowFor(const ScreenTarget& target) {
    Show(target.tab ? target.tab : PropsShop, nullptr);
}

void ItemShopFrame::Show(int shop, FormBase* caller) {
    m_caller = caller;
    FormBase::Show();
    openTab(shop == Best3Shop ? ReceiptsTab : ThanksTab);
}

void ItemShopFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { openTab(tab); });
    find(m_goods, "SubCanvas.SubListBox_1");
    onClick("SubCanvas.BottomCanvas.refreshCanvas", &ItemShopFrame::_refreshClick);
    onClick("SubCanvas.BottomCanvas.MoneyCanvas.Image", [this] {
        TipInfoPopFrame::Instance()->ShowContent(
            GetTextInfo(shop() == PropsShop ? TextAboutThanks : TextAboutReceipts), this);
    });
    NC::AddListener(NC::Thanks, [this] { balanceChanged(PropsShop); });
    NC::AddListener(NC::Receipts, [this] { balanceChanged(Best3Shop); });
}

void ItemShopFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    m_tabs.setText(ThanksTab, TextThanks);
    m_tabs.setText(ReceiptsTab, TextReceipts);
    setText("SubCanvas.SeparateCanvs.Label", TextRefreshes);
    setText("SubCanvas.BottomCanvas.refreshCanvas.Label", Texts::Refresh);
}

void ItemShopFrame::_initData() {
    FormBase::_initData();
    if (m_tabs.selected() >= 0) ChangeTab(m_tabs.selected());
}

void ItemShopFrame::openTab(int tab) {
    m_goods->Build(0);  // 0: a list that was empty is shown from its top
    ChangeTab(tab);
}

void ItemShopFrame::ChangeTab(int tab) {
    m_tabs.select(tab);
    showGoods();
    showBalance();
    const bool limited = playerItemShops->IsShopPropsNumLimit(shop());
    show("SubCanvas.SeparateCanvs", limited);
    // The player can't renew the goods of the other shop.
    show("SubCanvas.BottomCanvas.refreshCanvas", limited && shop() == PropsShop);
    enable("SubCanvas.BottomCanvas.refreshCanvas",
           playerItemShops->GetRefreshCreditNum(shop()) < refreshesPerDay());
}

void ItemShopFrame::showBalance() {
    setPicture("SubCanvas.BottomCanvas.MoneyCanvas.Image",
               shop() == PropsShop ? "ui/res/itemshop/exploit.png" : "ui/res/best3/best3money.png");
    setText("SubCanvas.BottomCanvas.MoneyCanvas.Label", amountText(balanceFor(shop())));
}

void ItemShopFrame::showGoods() {
    const std::vector<ShopItem>* goods = playerItemShops->GetShopItems(shop());
    const int count = goods ? int(goods->size()) : 0;
    constexpr int inRow = 2;
    buildInPlace(m_goods, (count + inRow - 1) / inRow);
    for (int i = 0; i < m_goods->Count() * inRow; ++i) {
        auto* card = m_goods->Data(i / inRow)->Find<D_Canvas>("Card_" + std::to_string(i % inRow + 1));
        const T_ItemInfo* item = i < count ? itemTables().GetItemDBInfo((*goods)[size_t(i)].id) : nullptr;
        card->setVisible(item);
        if (!item) continue;
        card->Find<D_ShopItemCanvas>("ItemCanvas")->SetItemIndex(shop(), i);
        card->SetText("NameLabel", uint32_t(item->NameId));
        card->setTag((*goods)[size_t(i)].index);
        onClick(card, &ItemShopFrame::_goodClick);
    }
}

void ItemShopFrame::RespShopItem() {
    if (!IsShow()) return;
    const ShopItem* offer = playerItemShops->GetShopItemByIndex(shop(), m_chosen.index);
    if (!offer || offer->id != m_chosen.id || offer->bought != m_chosen.bought)
        ItemInfoPopFrame::Instance()->Close();  // it is about an offer that has changed
    ChangeTab(m_tabs.selected());
}

void ItemShopFrame::balanceChanged(int shop) {
    if (!IsShow() || this->shop() != shop) return;
    showBalance();
    showGoods();
}

void ItemShopFrame::_goodClick(D_Control* cell) {
    CItemMgr* items = CItemMgr::Instance();
    const ShopItem* good = playerItemShops->GetShopItemByIndex(shop(), cell->getTag());
    const T_Goods_Info* info = good ? playerItemShops->GetGoodsDBInfo(shop(), good->id) : nullptr;
    if (!info || items->CheckItemIsFull(good->id, info->count, this)) return;
    if (shop() == Best3Shop) return ItemBatchBuyPopFrame::Instance()->BuyItem(Best3Shop, good->id, 1);
    m_chosen = *good;
    SetPopFrame(ItemInfoPopFrame::Instance());
    ItemInfoPopFrame::Instance()->Show(ItemInfoPropsShop, good->id, info->count, {shop(), good->index});
}

void ItemShopFrame::_refreshClick(D_Control*) {
    const int done = playerItemShops->GetRefreshCreditNum(shop());
    if (done >= refreshesPerDay()) return;
    PayAlertFrame::Instance()->DoPay(PayCredits, rewardTaskTables().GetRItemShopCost(done + 1),
                                     PayRefreshShop, {done, refreshesPerDay(), shop()}, this);
}
