#include "Classes/UI/Camp/CampLook.h"

#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "engine/base/FormatText.h"

const char* floorSilhouette(int race) {
    if (race == 2) return "ui/res/Protector/s2.png";
    if (race == 3) return "ui/res/Protector/s3.png";
    return "ui/res/Protector/s1.png";
}

std::string CampBuff::picture() const {
    constexpr uint32_t first = 18;  // spells 18 to 20 are the three levels
    const uint32_t level = m_spell - first + 1;
    return level >= 1 && level <= 3 ? engine::formatText("ui/res/Protector/btn_lv%d.png", int(level)) : "";
}

std::string CampBuff::level() const {
    const T_MagicLvlInfo* row = magicTables().GetMagicLvlInfo(uint8_t(m_spell), 1);
    const T_SkillInfo* skill = row ? skillTables().GetSkillInfo(uint16_t(row->SkillID)) : nullptr;
    return skill ? levelText(skill->Lvl) : "";
}

std::string CampBuff::about() const {
    const T_MagicLvlInfo* row = magicTables().GetMagicLvlInfo(uint8_t(m_spell), 1);
    return row ? GetTextInfo(uint32_t(row->TextId)) : "";
}
