// The goods of a pedlar on the Sand Table: up to six items, for different kinds of money.
#pragma once

#include <cstddef>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class ST_EventShopFrame : public FormBase, public Refreshable {
public:
    ST_EventShopFrame() : FormBase("ST_EventShop.xml") {}
    static ST_EventShopFrame* Instance() { return single<ST_EventShopFrame>(); }

    void Refresh() override;
    // Updates the player's money, and the prices that he can't pay, which are red.
    void showBalance();
    // Requests goods and takes their price, without further questions. `index`: their position in
    // `SandTableEvents::goods`, as in the functions below.
    void BuyItem(size_t index);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showAllGoods();
    void showGoods(D_Canvas* canvas, size_t index);
    void showDetails(size_t index);
    void confirm();

    size_t m_chosen = 0;  // index of the goods that `m_details` shows
    InnerPop m_details;
};
