// For heroes on porches: their order at the start of a battle, and their pets.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/HeroPicker.h"
#include "Classes/UI/Heroes/PetList.h"

class HeroBindFrame : public FormBase {
public:
    HeroBindFrame() : FormBase("HeroBind.xml") {}
    static HeroBindFrame* Instance() { return single<HeroBindFrame>(); }

    void ShowHero(uint32_t hero);  // 0: the first hero in the list
    void ShowFor(const ScreenTarget& target) override;
    void UpdateData();                       // saves the order
    void leave() { FormBase::Close(true); }  // without saving
    void RemoveHero();                       // called when a hero was removed
    void ReflashPetList();                   // called when pets have changed

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    // In the order of the tabs. `HotKeys`: the order in which the heroes begin a battle.
    enum E_HeroBindFrameTab { HotKeys = 0, Pets = 1 };

    // For the tab with the pets:
    void _initHeroList();
    void _setHeroInfo();  // shows the figure, name and level of `m_hero`
    void select(uint32_t hero);

    uint32_t m_hero = 0;  // the hero whose pet is shown
    TabStrip m_tabs;
    HeroPicker m_hotKeys;  // the order of the heroes
    HeroList m_heroes;
    PetList m_pets;
    Effects m_glow;
};
