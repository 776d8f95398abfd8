// Two shops, one for thanks and one for receipts. The goods of the first can be renewed for sparks a few
// times a day.
#pragma once

#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;

class ItemShopFrame : public FormBase, public Refreshable {
public:
    ItemShopFrame() : FormBase("ItemShop.xml") {}
    static ItemShopFrame* Instance() { return single<ItemShopFrame>(); }

    void Show() override;
    // `shop` is PropsShop or Best3Shop. `caller` is shown again afterwards.
    void Show(int shop, FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;
    void RespShopItem();  // called when the goods have changed
    void Refresh() override { RespShopItem(); }
    static int held(int shop);              // how much of the shop's currency the player has
    static const char* currency(int shop);  // the picture of the shop's currency

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }

private:
    void ChangeTab(int tab);
    void showGoods();
    void showBalance();
    void balanceChanged(int shop);
    void _goodClick(D_Control* cell);
    void _refreshClick(D_Control*);
    int shop() const;

    TabStrip m_tabs;
    D_ListBox* m_goods = nullptr;
    ShopItem m_chosen;  // the item for thanks whose pop-up was opened last
};
