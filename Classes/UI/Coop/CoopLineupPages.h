// The two pages of `MultiBattleFrame` on which the player chooses his line-up: ten heroes, and a spell.
#pragma once

#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class CoopLineupPages {
public:
    void attach(BaseFrame* frame);
    void setText();
    void open();  // shows the saved heroes; unsaved changes are lost
    void showHeroes();
    void showSpells();
    bool areHeroesChanged() const { return m_picker.isChanged(); }  // a spell is saved at once
    void save();

private:
    void showChosen(int spell);

    BaseFrame* m_frame = nullptr;
    D_Canvas *m_heroes = nullptr, *m_spells = nullptr;  // the pages
    HeroPicker m_picker;
    GuardianPanel m_guardian;
};
