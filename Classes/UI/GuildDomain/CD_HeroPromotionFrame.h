// Shows what another star changes for a guild hero. Once members have donated enough, the hero can get that
// star here.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"

class Hero;

class CD_HeroPromotionFrame : public FormBase {
public:
    CD_HeroPromotionFrame() : FormBase("cd_heropromotion.xml") {}
    static CD_HeroPromotionFrame* Instance() { return single<CD_HeroPromotionFrame>(); }

    void Show(uint32_t hero);
    void RespUpgradeHeroStar();  // called when a guild hero has changed

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    const Hero* hero() const;  // null if the guild doesn't have him
    void promote();

    uint32_t m_hero = 0;
    int m_shownStars = 0;  // how many stars the window shows for the hero
    Effects m_effects;
};
