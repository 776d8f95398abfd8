// Everybody who ever invades.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class HeroBattleShowHeroFrame : public FormBase {
public:
    HeroBattleShowHeroFrame() : FormBase("HeroBattleShowHero.xml") {}
    static HeroBattleShowHeroFrame* Instance() { return single<HeroBattleShowHeroFrame>(); }

    // Over the calling screen, to which it leads back; hard: the stronger ones first.
    void Show(FormBase* caller, bool hard);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
};
