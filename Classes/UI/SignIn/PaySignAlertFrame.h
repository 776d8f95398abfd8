// Asks whether to pay sparks for a missed day of the sign-in.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/FormBase.h"

class PaySignAlertFrame : public FormBase {
public:
    PaySignAlertFrame() : FormBase("PaySignAlert.xml") {}
    static PaySignAlertFrame* Instance() { return single<PaySignAlertFrame>(); }

    // `day`: counts from 0. `price`: in sparks.
    void Show(int day, int price, const std::vector<Goods>& rewards);

protected:
    void _initUI() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;  // returns to `CashRewardFrame`

private:
    using FormBase::Show;
    int m_day = 0;  // the missed day
};
