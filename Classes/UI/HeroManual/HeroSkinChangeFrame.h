// For a skin that two kinds of items can pay for: asks which.
#pragma once

#include <cstdint>
#include <optional>

#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/UI/Base/FormBase.h"

class HeroSkinChangeFrame : public FormBase {
public:
    HeroSkinChangeFrame() : FormBase("HeroSkinChange.xml") {}
    static HeroSkinChangeFrame* Instance() { return single<HeroSkinChangeFrame>(); }

    // `caller` is shown again afterwards.
    void Show(int32_t skin, FormBase* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }

private:
    using FormBase::Show;  // private, since there is nothing to ask without a skin
    // Shows one of the two prices. Returns whether the player can pay it.
    bool showPrice(SkinPayment payment, int32_t item, int count);
    void _checkEvt(SkinPayment payment);
    void confirm();

    int32_t m_skin = 0;
    std::optional<SkinPayment> m_payment;  // none until the player has chosen
    bool m_affordable[2] = {};             // by `SkinPayment`
};
