// Lists the heroes who can invade the town: normal and hard ones.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class HeroBattleShowHeroFrame : public FormBase {
public:
    HeroBattleShowHeroFrame() : FormBase("HeroBattleShowHero.xml") {}
    static HeroBattleShowHeroFrame* Instance() { return single<HeroBattleShowHeroFrame>(); }

    // `caller` is shown again afterwards. `hard`: scrolls to the stronger heroes.
    void Show(FormBase* caller, bool hard);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
};
