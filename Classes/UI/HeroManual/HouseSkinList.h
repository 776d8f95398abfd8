// The manual's page about skins of buildings. When the levels of the skins add up to enough, the player
// unlocks two talents, and chooses one of them.
#pragma once

#include <vector>

#include "Classes/Logic/Player/BuildingSkins.h"
#include "Classes/Logic/Town/HouseSkins.h"
#include "Classes/UI/Base/Effects.h"

class D_Canvas;
class D_ListBox;
class FormBase;

class HouseSkinList {
public:
    void attach(FormBase* frame, const char* canvas);  // `canvas`: the page in the frame's layout
    void setText();                                    // sets the text of the button that chooses a talent
    void show();
    void hide();
    void refresh();

private:
    void showSkin(D_Canvas* card, const UI_BuildSkinInfo& info);
    void exchange(const UI_BuildSkinInfo& info);  // asks the player first
    const T_BuildSkinTalenInfo* talents() const;  // the two talents that the player has unlocked; null: none
    void _updateMainBuildSkinSkill();             // shows the chosen talent, or what it takes to unlock one
    // Opens the choice between the two talents, and selects the one with this `side`.
    void _buildSkinSkillSelect(BuildSkinSide side);

    FormBase* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    D_Canvas* m_choice = nullptr;  // where the player chooses a talent
    D_ListBox* m_list = nullptr;
    std::vector<UI_BuildSkinInfo> m_skins;
    Effects m_glow;                      // asks the player to choose a talent
    BuildSkinSide m_side = FirstTalent;  // the selected talent in `m_choice`
};
