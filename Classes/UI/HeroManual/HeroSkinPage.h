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

    void attach(FormBase* frame, const char* canvas);
    void setText();
    void show(int mark, int32_t skin);
    void showAgain();  // shows the page as the player left it; the caller refreshes it
    void hide();
    bool isShown() const;
    void refresh();
    void update();  // updates the time that is left of a borrowed skin

    // Asks before the player buys the skin or, if he can't, tries it on.
    static void buyOrTry(const UI_HeroSkinInfo& skin, FormBase* frame);

private:
    enum Page { InfoPage = 1, UpgradePage = 2 };

    const T_HeroInfo* hero() const { return GetHeroInfoFromHeroManualByMark(m_mark); }
    const T_HeroSkinInfo* chosen() const;  // null for the heroes' own look
    bool wearsOwnLook() const;
    void turnPage(Page page);
    void showSkins();
    void placeButtons();
    void updateHeroSkinLeft();
    void showItem(const T_HeroSkinInfo& row);
    void showButton(const T_HeroSkinInfo* row);
    void updateHeroSkinInfo();
    void ReflashSkinUp();
    void press();
    void upgrade();
    void turn(int step);
    std::vector<int> marks() const;  // families that have skins, in the order of the list

    FormBase* m_frame = nullptr;
    D_Canvas *m_canvas = nullptr, *m_left = nullptr, *m_infoPage = nullptr, *m_upgradePage = nullptr;
    D_ListBox* m_list = nullptr;
    int m_mark = 0;
    int32_t m_skin = Worn;
    Page m_page = InfoPage;
    Effects m_glow;
};
