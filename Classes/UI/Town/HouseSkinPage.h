// A page of `BuildUpgradeFrame`: the skins of a kind of building, the effect and price of the chosen one, and
// the effect of each of its levels.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Logic/Town/HouseSkins.h"

class BaseFrame;
class Building;
class D_Canvas;
class D_ListBox;

class HouseSkinPage {
public:
    static constexpr int Worn = -1;

    void attach(BaseFrame* frame);
    void setText();
    void onLevels(std::function<void()> opened) { m_levelsOpened = std::move(opened); }
    // `other` is called with the skin to which an arrow leads.
    void onOther(std::function<void(const T_BuildSkinInfo&)> other) { m_other = std::move(other); }

    // `house` is null if the player has no such building. Then he can't use the skins.
    void open(uint16_t kind, const Building* house, int skin = Worn);
    void refresh();
    void showLevels();
    void hide();
    const T_BuildSkinInfo* chosen() const;

private:
    void _buildSkinSel(int skin);
    void showValues(const UI_BuildSkinInfo& info);
    void showButtons(const UI_BuildSkinInfo& info);
    void turn(int step);
    void raise();

    BaseFrame* m_frame = nullptr;
    D_Canvas *m_top = nullptr, *m_bottom = nullptr, *m_levels = nullptr;
    D_ListBox *m_list = nullptr, *m_levelList = nullptr;
    std::vector<UI_BuildSkinInfo> m_skins;
    uint16_t m_kind = 0;
    int m_houseLevel = 0;  // 0: the player has no such building
    int m_skin = Worn;
    std::function<void()> m_levelsOpened;
    std::function<void(const T_BuildSkinInfo&)> m_other;
};
