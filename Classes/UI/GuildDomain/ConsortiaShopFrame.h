// The shop on the guild's hill. Goods cost the player's pledges, and some also his points. Each is limited
// per day, and may need a higher level of the shop's building.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"

struct T_Consortia_Good_Info;
struct T_ItemInfo;

class ConsortiaShopFrame : public FormBase {
public:
    ConsortiaShopFrame() : FormBase("ConsortiaShop.xml") {}
    static ConsortiaShopFrame* Instance() { return single<ConsortiaShopFrame>(); }

    void RespGuildShopBuy();  // shows how many goods the player has bought today

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showBalance();  // shows the player's pledges and points
    void showGoods();
    void _confirmSelectItem();  // shows the chosen good
    void describe(const T_Consortia_Good_Info& good, const T_ItemInfo& item);
    void showPrices(const T_Consortia_Good_Info& good);
    void _doSellUp();        // opens the pop-up that asks how many the player buys, or tells him why he can't
    void _updateItemSold();  // shows what the chosen amount costs
    void confirm();          // buys the chosen amount
    int most() const;        // how many of the good the player can buy now

    uint16_t m_good = 0;  // the chosen good
    InnerPop m_amountPop;
    CountStepper m_amount;
};
