// A page about the skins of one hero: which he wears and which he could, their values, and upgrades.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/UI/Base/Effects.h"

class D_Canvas;
class D_ListBox;
class FormBase;

class HeroSkinPage {
public:
    // Used in place of a skin's id: `Worn` is the skin that the hero wears, `OwnLook` is his look without a
    // skin.
    static constexpr int32_t Worn = -1, OwnLook = 0;

    void attach(FormBase* frame, const char* canvas);  // `canvas`: the page in the frame's layout
    void setText();                                    // sets the texts that are the same for all skins
    // `mark`: the heroes' family. `skin`: the skin that is chosen at first; an unknown id counts as `Worn`.
    void show(int mark, int32_t skin);
    void showAgain();  // shows the page as the player left it; the caller refreshes it
    void hide();
    bool isShown() const;
    void refresh();
    void update();  // updates the time that is left of a borrowed skin

    // Asks before the player buys the skin or, if he can't, tries it on.
    static void buyOrTry(const UI_HeroSkinInfo& skin, FormBase* frame);

private:
    enum Page { InfoPage, UpgradePage };

    const T_HeroInfo* hero() const { return GetHeroInfoFromHeroManualByMark(m_mark); }
    // In these functions a null skin is the heroes' own look.
    const T_HeroSkinInfo* chosen() const;
    bool isWorn(const T_HeroSkinInfo* skin) const;
    void showSkin(D_Canvas* cell, const T_HeroSkinInfo* skin);
    void showButton(const T_HeroSkinInfo* skin);

    void showPage(Page page);
    void placeButtons();
    void showSkins();
    void updateHeroSkinLeft();  // shows the heroes with the chosen skin
    // Shows how many of the items that pay for the skin the player has.
    void showItem(const T_HeroSkinInfo& skin);
    void useOrBuy();            // what the button of `showButton` does
    void updateHeroSkinInfo();  // shows what the skin adds; for the own look, what all skins add
    void describe(const UI_HeroSkinInfo& skin);
    void ReflashSkinUp();  // shows the next level and its price
    void showUpgradedValues(const UI_HeroSkinInfo& skin);
    void upgrade();
    void showOther(int step);           // shows the heroes who are `step` further in `families`
    std::vector<int> families() const;  // families that have skins, in the order of the list

    FormBase* m_frame = nullptr;
    D_Canvas *m_canvas = nullptr, *m_left = nullptr, *m_infoPage = nullptr, *m_upgradePage = nullptr;
    D_ListBox* m_list = nullptr;
    int m_mark = 0;  // the family of the heroes who are shown
    int32_t m_skin = Worn;
    Page m_page = InfoPage;
    Effects m_glow;  // glow around the hero
};
