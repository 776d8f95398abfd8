// The window of a Hero Porch: the hero who is posted there, and a list of others.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class Building;
struct T_HeroInfo;

class HeroSiteFrame : public FormBase, public Refreshable {
public:
    HeroSiteFrame() : FormBase("heroSite.xml") {}
    static HeroSiteFrame* Instance() { return single<HeroSiteFrame>(); }

    void Show(const Building* porch);  // null: does nothing
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;  // shows who is posted now

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    const Building* porch() const;         // null if it was removed
    const Hero* posted() const;            // the hero on the porch; null: none
    bool canPost(const Hero& hero) const;  // whether the hero may take the posted hero's place
    void _setHeroInfo();                   // shows the hero on the porch
    void showVerses(const Hero& hero);
    void showValues(const Hero& hero, const T_HeroInfo& kind);
    void showSkills(const Hero& hero);
    void mark();  // marks the posted hero in the list, and greys those who can't be posted
    void station(uint32_t hero);

    int32_t m_porch = 0;  // id of the building
    HeroList m_heroes;
    Effects m_glow;
};
