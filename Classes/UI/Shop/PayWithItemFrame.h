// Asks the player to pay for a building that costs items in place of money.
#pragma once

#include <vector>

#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/FormBase.h"

class PayWithItemFrame : public FormBase {
public:
    PayWithItemFrame() : FormBase("PayWithItem.xml") {}
    static PayWithItemFrame* Instance() { return single<PayWithItemFrame>(); }

    // `arguments`: the item, how many are needed, and then what PaidActions.h lists for `kind`. `caller`,
    // which may be null, is shown again afterwards.
    void DoPay(E_PayWithItemType kind, const std::vector<int64_t>& arguments, BaseFrame* caller = nullptr);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(); }

private:
    using FormBase::Show;
    // Places in the arguments; those from `Building` on are for `PayWithItemBuild`.
    enum : size_t { Item, Needed, Building, Column, Row, Arguments };
    uint16_t item() const { return uint16_t(m_arguments[Item]); }
    int held() const;
    int needed() const { return int(m_arguments[Needed]); }
    void pay();

    E_PayWithItemType m_kind = PayWithItemBuild;
    std::vector<int64_t> m_arguments = std::vector<int64_t>(Arguments);
};
