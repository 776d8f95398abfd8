// For a skin that two kinds of items can pay for: asks which.
#pragma once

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
    // The items that can pay for the skin, by the server's numbers.
    enum Way { NoWay = -1, CommonItem = 0, OwnItem = 1 };

    using FormBase::Show;
    bool showWay(Way way, int32_t item, int price);
    void _checkEvt(Way way);
    void confirm();

    int32_t m_skin = 0;
    Way m_way = NoWay;
    bool m_affordable[2] = {};  // by `Way`
};
