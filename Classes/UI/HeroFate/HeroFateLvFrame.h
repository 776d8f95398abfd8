// All levels of a family's fate: what each asks of the valley and gives.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class HeroFateLvFrame : public FormBase {
public:
    HeroFateLvFrame() : FormBase("HeroFateLv.xml") {}
    static HeroFateLvFrame* Instance() { return single<HeroFateLvFrame>(); }

    // The parent, which may be null, comes back by the arrow.
    void Show(uint16_t mark, BaseFrame* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
    void _updateHeroList();
    void _updateLevelList();

    uint16_t m_mark = 0;
};
