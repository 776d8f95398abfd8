// A Hero Porch on the guild's hill: which guild hero is posted there, and which others could be.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class Building;
class Hero;

class CD_HeroSiteFrame : public FormBase, public Refreshable {
public:
    CD_HeroSiteFrame() : FormBase("cd_heroSite.xml") {}
    static CD_HeroSiteFrame* Instance() { return single<CD_HeroSiteFrame>(); }

    void Show(const Building* site, FormBase* caller = nullptr);  // `caller` is shown again afterwards
    void ShowFor(const ScreenTarget& target) override;            // `target.building` is the porch
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }

private:
    using FormBase::Show;
    const Hero* postedHero() const;            // the hero on the porch; null: it is empty
    bool canBePosted(const Hero& hero) const;  // also true for the hero who is there already
    void showPostedHero();
    void choose(uint32_t hero);
    void goToNextPorch();

    int32_t m_site = 0;  // id of the porch
    Effects m_glow;
};
