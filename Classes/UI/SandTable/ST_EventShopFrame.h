// The goods of a pedlar whom the hero has met on the sand table: six, each for another kind of money.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

struct SandTableGoods;

class ST_EventShopFrame : public FormBase, public Refreshable {
public:
    ST_EventShopFrame() : FormBase("ST_EventShop.xml") {}
    static ST_EventShopFrame* Instance() { return single<ST_EventShopFrame>(); }

    void Refresh() override;
    // The purse has changed: what is too dear is red.
    void showBalance();
    void BuyItem(size_t index);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showGoods(D_Canvas* canvas, size_t index);
    void showDetails(size_t index);
    void confirm();

    size_t m_chosen = 0;
    InnerPop m_details;
};
