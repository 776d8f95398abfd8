#include "Classes/UI/HeroManual/TalentPage.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int SelectedEffect = 94;
enum : uint32_t {
    TextFirstSource = 2021,  // id of the text for the first `Source`; the other texts have the next ids
    TextStrength = 2019,
    TextOfRunes = 34582
};

const T_SkillInfo* skillInfo(int32_t id) { return skillTables().GetSkillInfo(uint16_t(id)); }

bool teaches(const T_EquipmentLvlInfo& row, int32_t skill) {
    return std::count(std::begin(row.SkillId), std::end(row.SkillId), uint16_t(skill));
}

// Verses are shown with the icon of their first level that has the skill, runes with that of the last.
enum class IconLevel { First, Last };

// Returns the icon of the first verse or rune that has the skill; 0: there is none.
int iconOf(const std::vector<T_EquipmentInfo>& pieces, int32_t skill, IconLevel level) {
    for (const T_EquipmentInfo& piece : pieces) {
        int icon = 0;
        for (const T_EquipmentLvlInfo& row : piece.Levels)
            if (teaches(row, skill) && (level == IconLevel::Last || !icon)) icon = row.Icon;
        if (icon) return icon;
    }
    return 0;
}

}  // namespace

void TalentPage::attach(BaseFrame* frame, const char* canvas) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_list = m_canvas->Find<D_ListBox>("SkillListBox");
    onTap(m_canvas->Find("PreBtnCanvs"), frame, [this] { changeLevel(-1); });
    onTap(m_canvas->Find("NextBtnCanvs"), frame, [this] { changeLevel(1); });
    for (int source = Talent; source <= Runes; ++source)
        onTap(m_canvas->Find("CanvasItem" + std::to_string(source)), frame,
              [this, source] { showSource(Source(source)); });
}

void TalentPage::setText() {
    m_canvas->SetText("PreBtnCanvs.Label", Texts::Previous);
    m_canvas->SetText("NextBtnCanvs.Label", Texts::Next);
}

void TalentPage::hide() {
    m_canvas->setVisible(false);
    m_glow.stop();
}

void TalentPage::show() {
    m_canvas->setVisible(true);
    const auto& talents = talentTables().talentManual();
    buildInPlace(m_list, int(talents.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const int32_t id = talents[size_t(i)].SkillID;
        auto* cell = m_list->Data(i)->Find<D_Canvas>("ItemCanvs");
        cell->setTag(id);
        if (const T_SkillInfo* skill = skillInfo(id)) cell->SetPicture("IconImg0", skill->Icon);
        cell->RemoveAllEvent();
        onTap(cell, m_frame, [this, id] { select(id); });
    }
    m_level = 0;
    m_source = Talent;
    if (!talents.empty()) select(talents.front().SkillID);
}

void TalentPage::showAgain() {
    m_canvas->setVisible(true);
    if (m_skill) select(m_skill);
}

void TalentPage::select(int32_t skill) {
    m_skill = skill;
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* cell = m_list->Data(i)->Find<D_Canvas>("ItemCanvs");
        if (cell->getTag() == skill) m_glow.play(SelectedEffect, cell->Find("IconImg0"));
    }
    m_level = std::clamp(m_level, firstLevel(), lastLevel());
    showLevel();
}

// --- Levels

const TalentManualInfo* TalentPage::entry() const {
    return talentTables().GetTalentManualSkillInfoByLvl(m_skill, m_level);
}
int TalentPage::firstLevel() const {
    const T_SkillInfo* skill = skillInfo(m_skill);
    return skill ? skill->Lvl : 1;
}
int TalentPage::lastLevel() const {
    int level = firstLevel();
    while (talentTables().GetTalentManualSkillInfoByLvl(m_skill, level + 1)) ++level;
    return level;
}

void TalentPage::changeLevel(int step) {
    m_level = std::clamp(m_level + step, firstLevel(), lastLevel());
    showLevel();
}

void TalentPage::showLevel() {
    m_canvas->Enable("PreBtnCanvs", m_level > firstLevel());
    m_canvas->Enable("NextBtnCanvs", m_level < lastLevel());
    const T_SkillInfo* skill = entry() ? skillInfo(entry()->SkillID) : nullptr;
    if (!skill) return;
    m_canvas->SetText("NameLabel", uint32_t(skill->NameId));
    m_canvas->SetText("LvlLabel", levelTextApart(skill->Lvl));
    constexpr float gap = 10;
    placeBehind(m_canvas->Find<D_Label>("NameLabel"), m_canvas->Find("LvlLabel"), gap);
    m_canvas->SetText("Label", uint32_t(skill->TextId));
    m_canvas->SetPicture("CanvasItem1.IconImg", skill->Icon);
    const std::pair<const char*, int> icons[] = {
        {"CanvasItem2.IconImg", iconOf(gearTables().equipment(), m_skill, IconLevel::First)},
        {"CanvasItem3.IconImg", iconOf(gearTables().runes(), m_skill, IconLevel::Last)}};
    for (auto [picture, icon] : icons) {
        m_canvas->Show(picture, icon);
        if (icon) m_canvas->SetPicture(picture, formatText("icon/Posy/%d.png", icon));
    }
    showSource(m_source);
}

// --- Verses and runes that give the talent

void TalentPage::showSource(Source source) {
    m_source = source;
    for (int i = Talent; i <= Runes; ++i) {
        m_canvas->Show("selectBgImg" + std::to_string(i - 1), i == source);  // counts from 0
        m_canvas->Show("CanvasItem" + std::to_string(i) + ".selectImg", i == source);
    }
    m_canvas->SetText("SelectNameLabel", TextFirstSource + uint32_t(source) - Talent);
    const TalentManualInfo* talent = entry();
    if (!talent) return;
    int32_t tip = talent->TalentTips;
    if (source == Verses) tip = talent->EquipmentTips;
    if (source == Runes) tip = talent->RunesTips;
    // A verse or rune without a text is explained by what it adds to the hero's values.
    const bool hasTip = source == Talent || tip > 0;
    m_canvas->Show("CanvasInfo", !hasTip);
    m_canvas->SetText("TipLabel", hasTip ? GetTextInfo(uint32_t(tip)) : "");
    if (hasTip)
        m_canvas->SetText("TalentTitleLabel", "");
    else
        showValues(source, talent->SkillID);
}

void TalentPage::showValues(Source source, int32_t skill) {
    m_canvas->SetText("TalentTitleLabel", GetTextInfo(source == Verses ? TextStrength : TextOfRunes));
    int attack = 0, hp = 0;
    for (const T_EquipmentInfo& piece : source == Verses ? gearTables().equipment() : gearTables().runes())
        for (const T_EquipmentLvlInfo& row : piece.Levels)
            if (teaches(row, skill)) {
                attack += row.Attack;
                hp += row.Hp;
            }
    m_canvas->SetText("CanvasInfo.AtkNumLabel", std::to_string(attack));
    m_canvas->SetText("CanvasInfo.HpNumLabel", std::to_string(hp));
}
