// The shop on the guild's hill. Goods cost the player's pledges, and some also his points. Each is limited per
// day, and may need a higher level of the shop's building.
#pragma once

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
    void showBalance();
    void showGoods();
    void _confirmSelectItem();
    void describe(const T_Consortia_Good_Info& good, const T_ItemInfo& item);
    void showPrices(const T_Consortia_Good_Info& good);
    void _doSellUp();
    void _updateItemSold();
    void confirm();
    int most() const;

    uint16_t m_good = 0;  // the chosen good
    InnerPop m_pop;
    CountStepper m_count;
};
