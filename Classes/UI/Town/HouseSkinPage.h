// A page of `BuildUpgradeFrame`: the skins of a kind of building, the effect and price of the chosen one, and
// the effect of each of its levels.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Logic/Town/HouseSkins.h"

class BaseFrame;
class Building;
class D_Canvas;
class D_Control;
class D_ListBox;

class HouseSkinPage {
public:
    static constexpr int Worn = -1;  // in place of a `SkinId`: the skin that the building has

    void attach(BaseFrame* frame);  // call it once, when the layout is loaded
    void setText();
    // `opened` is called for a tap on the button that leads to the skin's levels.
    void onLevels(std::function<void()> opened) { m_levelsOpened = std::move(opened); }
    // `other` is called with the skin to which an arrow leads.
    void onOther(std::function<void(const T_BuildSkinInfo&)> other) { m_other = std::move(other); }

    // Shows the skins for buildings with this id, and chooses one of them. `house` is null if the player has
    // no such building. Then he can't use the skins.
    void open(uint16_t baseId, const Building* house, int skin = Worn);
    void refresh();     // shows the page with current data
    void showLevels();  // shows the effect of each level of the chosen skin in place of the page
    void hide();

private:
    enum Step { ToPrevious = -1, ToNext = 1 };
    void goToBuilding(Step step);  // shows the skins for another building
    void _buildSkinSel(int skin);  // chooses a skin, and shows its values and buttons
    void showBuilding(D_Control* canvas, const UI_BuildSkinInfo& info, float scale) const;
    void showValues(const UI_BuildSkinInfo& info);
    void showButtons(const UI_BuildSkinInfo& info);
    const T_BuildSkinInfo* chosen() const;  // null if the building has no skins
    // The player's level of the chosen skin; null if he doesn't have it.
    const T_BuildSkinLvlInfo* ownedLevel() const;

    BaseFrame* m_frame = nullptr;
    D_Canvas* m_top = nullptr;     // the chosen skin, with its values and buttons
    D_Canvas* m_bottom = nullptr;  // the skins to choose from, in `m_list`
    D_Canvas* m_levels = nullptr;  // the chosen skin's levels, in `m_levelList`
    D_ListBox *m_list = nullptr, *m_levelList = nullptr;
    std::vector<UI_BuildSkinInfo> m_skins;
    uint16_t m_baseId = 0;
    int m_houseLevel = 0;  // 0: the player has no such building
    int m_skin = Worn;     // the chosen skin
    std::function<void()> m_levelsOpened;
    std::function<void(const T_BuildSkinInfo&)> m_other;
};
