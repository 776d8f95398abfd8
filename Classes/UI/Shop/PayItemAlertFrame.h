// Asks how many megaphones to buy for sparks. Opened from the shop or the chat.
#pragma once

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/FormBase.h"

enum E_PayItemType { PayItemFromShop = 1, PayItemFromChat = 2 };

class PayItemAlertFrame : public FormBase {
public:
    PayItemAlertFrame() : FormBase("PayItemAlert.xml") {}
    static PayItemAlertFrame* Instance() { return single<PayItemAlertFrame>(); }

    // `caller` is shown again afterwards. If the bag has no space, the window doesn't open, and the player is
    // told why.
    void DoPay(E_PayItemType kind, FormBase* caller);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { back(); }

private:
    using FormBase::Show;
    int price() const;
    void buy();
    void back();

    E_PayItemType m_kind = PayItemFromShop;
    uint16_t m_item = 0;
    CountStepper m_count;
};
