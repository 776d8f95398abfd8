#include "Classes/UI/HeroCamps/CampPanels.h"

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
enum : uint32_t { TextStrength = 125508, TextUpperHand = 125514, TextSkill = 125645 };
}

void CampPanels::attach(D_Canvas* canvas) {
    for (size_t i = 0; i < m_panels.size(); ++i)
        m_panels[i] = canvas->Find<D_Canvas>("Info_" + std::to_string(i + 1));
    m_skill.attach(canvasOf(CampSkill), {.label = "Label", .text = "Skill"});
}

void CampPanels::show(CampPanel panel) {
    for (CampPanel each : {CampStrength, CampSuppression, CampSkill})
        canvasOf(each)->setVisible(each == panel);
}

int CampPanels::levelOf(const T_HeroCampLvlInfo& level, CampPanel panel) {
    switch (panel) {
        case CampStrength: return level.aLv;
        case CampSuppression: return level.RepressLv.level;
        case CampSkill: return level.CaSkill.level;
    }
    return 0;
}

uint32_t CampPanels::titleOf(CampPanel panel) {
    constexpr uint32_t titles[] = {TextStrength, TextUpperHand, TextSkill};
    static_assert(std::size(titles) == CampSkill);
    return titles[panel - CampStrength];
}

void CampPanels::fill(const T_HeroCampLvlInfo& level) {
    const std::pair<uint32_t, int32_t> values[] = {
        {Texts::HitPoints, level.HP}, {Texts::Damage, level.Attack},     {Texts::Dodge, level.Dodge},
        {Texts::Parry, level.Roquet}, {Texts::Tenacity, level.Tenacity}, {Texts::LuckyBlows, level.Crit},
        {Texts::Force, level.Hit_DMG}};
    for (size_t i = 0; i < std::size(values); ++i) {
        auto* row = canvasOf(CampStrength)->Find<D_Canvas>("Item_" + std::to_string(i + 1));
        row->SetText("Type", values[i].first);
        row->SetText("Value", formatText("+%d", values[i].second));
    }
    canvasOf(CampSuppression)
        ->SetText("Label", formatText(GetTextInfo(uint32_t(level.RepressText)), level.RepressLv.raceBonus,
                                      level.RepressLv.raceResist));
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(level.CaSkill.skill));
    canvasOf(CampSkill)->SetText("Name", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_skill.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
}
