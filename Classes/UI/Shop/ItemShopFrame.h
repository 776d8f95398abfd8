// Two shops, each on its tab: one for thanks (`PropsShop`) and one for receipts (`Best3Shop`); ItemShops.h
// has these numbers. The goods for thanks can be renewed for sparks a few times a day.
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

    void Show() override;  // opens the shop for thanks
    // `shop` is PropsShop or Best3Shop. `caller`, which may be null, is shown again afterwards.
    void Show(int shop, FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab`: the shop; 0: the one for thanks
    void RespShopItem();                                // called when the goods have changed
    void Refresh() override { RespShopItem(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }

private:
    void openTab(int tab);    // opens the tab with its list at the top
    void ChangeTab(int tab);  // shows the tab, or refreshes it without scrolling its list
    void showGoods();
    void showBalance();
    void balanceChanged(int shop);
    void _goodClick(D_Control* cell);
    void _refreshClick(D_Control*);
    int shop() const;  // the shop on the selected tab

    TabStrip m_tabs;
    D_ListBox* m_goods = nullptr;
    ShopItem m_chosen;  // the item for thanks whose pop-up was opened last
};
