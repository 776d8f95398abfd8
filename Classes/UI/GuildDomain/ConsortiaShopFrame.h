// The guild's shop on its hill: goods for the player's own pledges and the guild's points together, so many a
// day, and the better ones only from a larger house.
#pragma once

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"

class ConsortiaShopFrame : public FormBase {
public:
    ConsortiaShopFrame() : FormBase("ConsortiaShop.xml") {}
    static ConsortiaShopFrame* Instance() { return single<ConsortiaShopFrame>(); }

    void RespGuildShopBuy();  // what was bought today has changed

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showBalance();
    void showGoods();
    void _confirmSelectItem();
    void _doSellUp();
    void _updateItemSold();
    void confirm();
    int most() const;

    uint16_t m_good = 0;  // chosen
    InnerPop m_pop;
    CountStepper m_count;
};
