/*
 * Gives the screens of the Folk paths their shared look: pictures by race, reward cells, the
 * buttons of the groups, and the picture and texts of a pep talk. The functions keep no state of
 * their own and work from their arguments and the game's tables.
 */
#include "Classes/UI/Camp/CampLook.h"

#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

const char* floorPicture(int race) {
    if (race == 2) return "ui/res/Protector/type2.png";
    if (race == 3) return "ui/res/Protector/type3.png";
    return "ui/res/Protector/type1.png";
}

const char* floorSilhouette(int race) {
    if (race == 2) return "ui/res/Protector/s2.png";
    if (race == 3) return "ui/res/Protector/s3.png";
    return "ui/res/Protector/s1.png";
}

void showFloorRewards(D_Canvas* cells, const std::string& name, const std::vector<RewardResInfo>& listed,
                      BaseFrame* frame) {
    // Each name has three cells. Those without a reward are hidden, so two rewards show cells 1
    // and 2 and hide cell 3; a fourth reward would not be shown.
    constexpr size_t count = 3;
    const std::vector<Goods> rewards = Player_Camp::floorRewards(listed);
    for (size_t i = 0; i < count; ++i) {
        auto* cell = cells->Find<D_Canvas>(name + std::to_string(i + 1));
        cell->setVisible(i < rewards.size());
        if (i < rewards.size()) showReward(cell, rewards[i], frame);
    }
}

// Groups count from 0 but the buttons from 1: group 0 has the button "CanvasNum1".
std::string groupButton(int group) { return formatText("TeamSetCanvas.CanvasNum%d", group + 1); }

void markGroupButton(D_Canvas* button, const char* label, bool selected) {
    constexpr engine::Color3 pale{219, 215, 178};
    button->Show("ImgSelect", selected);
    button->Show("ImgNormal", !selected);
    button->Find<D_Label>(label)->SetColor(selected ? White : pale);
}

// --- The guardian's pep talk

std::string CampBuff::picture() const {
    // Another spell, or 0 for none, gives an empty path.
    switch (m_spell) {  // the three levels of the pep talk are spells of their own
        case 18: return "ui/res/Protector/btn_lv1.png";
        case 19: return "ui/res/Protector/btn_lv2.png";
        case 20: return "ui/res/Protector/btn_lv3.png";
        default: return {};
    }
}

std::string CampBuff::level() const {
    // Looks up the spell's level 1, because each level of the pep talk is a separate spell. The
    // level shown is that of the skill behind this row; if the row or the skill is missing, the
    // text is empty.
    const T_MagicLvlInfo* row = magicTables().GetMagicLvlInfo(uint8_t(m_spell), 1);
    const T_SkillInfo* skill = row ? skillTables().GetSkillInfo(uint16_t(row->SkillID)) : nullptr;
    return skill ? levelText(skill->Lvl) : "";
}

std::string CampBuff::about() const {
    const T_MagicLvlInfo* row = magicTables().GetMagicLvlInfo(uint8_t(m_spell), 1);
    return row ? GetTextInfo(uint32_t(row->TextId)) : "";
}
