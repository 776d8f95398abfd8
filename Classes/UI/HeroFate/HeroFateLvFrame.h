// Lists all levels of a family's fate: the points that each requires, and what it gives. The player can
// choose another family of the same valley.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class HeroFateLvFrame : public FormBase {
public:
    HeroFateLvFrame() : FormBase("HeroFateLv.xml") {}
    static HeroFateLvFrame* Instance() { return single<HeroFateLvFrame>(); }

    // `mark` is the family's number. An arrow leads back to the caller, which may be null.
    void Show(uint16_t mark, BaseFrame* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
    void _updateHeroList();   // shows the families of the valley
    void _updateLevelList();  // shows the levels of the chosen family

    uint16_t m_mark = 0;  // the chosen family
};
