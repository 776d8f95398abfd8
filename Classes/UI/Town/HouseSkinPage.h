// The looks of one kind of houses: the list of them, the chosen one with what it brings and costs, and what
// each of its levels gives. A page of the building window.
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
    // The arrows lead to another kind of houses.
    void onOther(std::function<void(const T_BuildSkinInfo&)> other) { m_other = std::move(other); }

    // Without a house of the player's own, null, nothing can be worn.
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
    int m_houseLevel = 0;  // 0: he has no such house
    int m_skin = Worn;
    std::function<void()> m_levelsOpened;
    std::function<void(const T_BuildSkinInfo&)> m_other;
};
