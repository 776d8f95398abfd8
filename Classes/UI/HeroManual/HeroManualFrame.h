// The heroes' manual: lists heroes, talents, and skins of heroes and buildings, also those that the player
// doesn't have. Pages show a hero's values, story and skins.
#pragma once

#include <vector>

#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/HeroManual/HeroSkinPage.h"
#include "Classes/UI/HeroManual/HouseSkinList.h"
#include "Classes/UI/HeroManual/TalentPage.h"

class D_Image;
class D_ListBox;

class HeroManualFrame : public FormBase {
public:
    HeroManualFrame() : FormBase("heromanual.xml") {}
    static HeroManualFrame* Instance() { return single<HeroManualFrame>(); }

    // --- Opening the window. `caller`, which may be null, is shown again afterwards. `mark` is a family of
    // heroes: if the manual doesn't have it, nothing happens.
    void Show(E_HeroManualFrameSubTab_Main tab, FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;  // `target.id` is a `mark`; 0: opens `target.tab`
    void ShowHero(int mark);
    // If there is no skin with this id, opens the first skin of the table.
    void ShowHeroSkin(int32_t skin);
    // `skin` can also be `HeroSkinPage::Worn` or `OwnLook`.
    void ShowHeroSkinByMark(int mark, int32_t skin);

    void ShowFrame() override;
    // --- Updates
    void refresh();  // updates the page that is shown
    void Update();   // once a second

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }
    void _doClose() override;

private:
    enum InfoTab { InfoValues = 0, InfoStory = 1, InfoSkins = 2 };  // pages about one hero

    using FormBase::Show;  // private, since callers choose a tab
    bool showsSkinsOfHero() const { return m_hero && m_infoTab == InfoSkins; }

    // --- The list
    void showList();
    void showTabs();
    void chooseTab(E_HeroManualFrameSubTab_Main tab);
    void openFilter(bool open);  // opens or closes the filter, which offers lists of heroes by grade
    void updateHeroManuallistBox();
    void updateHeroCard(D_Canvas* card, const UI_HeroManualInfo& info);
    void updateSkinList();
    void updateSkinCard(D_Canvas* card, const UI_HeroSkinInfo& skin);
    // Turns the card over; its back shows where the hero can be found.
    void flip(D_Canvas* card, bool toBack) const;
    // Shows how many pieces of the hero's keepsake the player has, and the button that swaps them for it.
    void _updateManualChip(D_Canvas* canvas, const UI_HeroManualInfo& info);
    void exchange(uint16_t hero);  // asks first whether to swap the pieces for the keepsake

    // --- One hero, in HeroManualHero.cpp
    void showInfo(uint16_t hero, InfoTab tab);
    void _updateHeroLeft();  // shows the hero's figure, name and highest level
    void _updateHeroAttr();
    void _updateHeroSkill();
    void showOther(int step);  // shows the hero who is `step` further in the list
    int shownIndex() const;    // index of the shown hero in `m_manual`; -1: none

    E_HeroManualFrameSubTab_Main m_tab = ManualAll;
    std::vector<UI_HeroManualInfo> m_manual;  // the heroes of the chosen tab, or all
    uint16_t m_hero = 0;                      // the kind of hero that is shown; 0: the list is shown
    InfoTab m_infoTab = InfoValues;
    bool m_awakened = false;  // the picture shows him awakened
    int m_skillLevel = 1;     // the level whose text is shown
    D_ListBox *m_heroes = nullptr, *m_skins = nullptr;
    PagedText m_skillText, m_story;
    Effects m_glow;  // glow around the shown hero
    HeroSkinPage m_skinPage;
    TalentPage m_talents;
    HouseSkinList m_houses;
};
