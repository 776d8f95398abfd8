// The heroes of the porches: who stands first when a battle begins, and which pet follows whom.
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

    void ShowHero(uint32_t hero);  // 0: the strongest
    void ShowFor(const ScreenTarget& target) override;
    void UpdateData();  // keeps the order
    void leave() { FormBase::Close(true); }
    void RemoveHero();  // somebody has gone
    void ReflashPetList();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    enum E_HeroBindFrameTab { HotKeys = 0, Pets = 1 };  // as the tabs stand

    void _initHeroList();
    void _setHeroInfo();
    void select(uint32_t hero);

    uint32_t m_hero = 0;
    TabStrip m_tabs;
    HeroPicker m_hotKeys;
    HeroList m_heroes;
    PetList m_pets;
    Effects m_glow;
};
