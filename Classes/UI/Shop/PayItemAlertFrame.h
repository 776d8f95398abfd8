// Asks how many megaphones to buy for sparks.
#pragma once

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/FormBase.h"

// Where the player has opened the window. While it is open, the chat is folded.
enum E_PayItemType { PayItemFromShop = 1, PayItemFromChat = 2 };

class PayItemAlertFrame : public FormBase {
public:
    PayItemAlertFrame() : FormBase("PayItemAlert.xml") {}
    static PayItemAlertFrame* Instance() { return single<PayItemAlertFrame>(); }

    // `caller`, which may be null, is shown again afterwards. If the bag has no space, the window doesn't
    // open, and the player is told why.
    void DoPay(E_PayItemType from, FormBase* caller);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { back(); }

private:
    using FormBase::Show;
    void buy();
    void back();

    E_PayItemType m_from = PayItemFromShop;
    CountStepper m_count;
};
