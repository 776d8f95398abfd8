// The manual's page about houses: all their looks but the plain ones, and the talent that many of them open.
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
    const T_BuildSkinTalenInfo* talent() const;  // that his skins have opened; null: none yet

    FormBase* m_frame = nullptr;
    D_Canvas *m_canvas = nullptr, *m_choice = nullptr;
    D_ListBox* m_list = nullptr;
    std::vector<UI_BuildSkinInfo> m_skins;
    Effects m_glow;
    int m_side = 0;  // that is being looked at
};
