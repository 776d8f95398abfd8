// The manual's page about skins of buildings, and the talent that the player unlocks when their levels
// add up to enough.
#pragma once

#include <vector>

#include "Classes/Logic/Town/HouseSkins.h"
#include "Classes/UI/Base/Effects.h"

class D_Canvas;
class D_ListBox;
class FormBase;

class HouseSkinList {
public:
    void attach(FormBase* frame, const char* canvas);
    void setText();
    void show();
    void hide();
    void refresh();

private:
    void exchange(const UI_BuildSkinInfo& info);
    void _updateMainBuildSkinSkill();
    void _buildSkinSkillSelect(int side);
    const T_BuildSkinTalenInfo* talent() const;  // the talent that the player has unlocked; null: none

    FormBase* m_frame = nullptr;
    D_Canvas *m_canvas = nullptr, *m_choice = nullptr;
    D_ListBox* m_list = nullptr;
    std::vector<UI_BuildSkinInfo> m_skins;
    Effects m_glow;
    int m_side = 0;  // the side of the talent that is shown
};
