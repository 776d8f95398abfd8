// The manual's page about one hero.
#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"

using namespace engine;

namespace {

constexpr int MostSkillLevel = 13;  // the highest skill level that the page shows

}  // namespace

void HeroManualFrame::showInfo(uint16_t id, InfoTab tab) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(id);
    if (!hero) return;
    if (m_hero != id) {
        m_skillLevel = 1;
        m_awakened = false;
    }
    m_hero = id;
    m_infoTab = tab;
    openFilter(false);
    m_talents.hide();
    m_houses.hide();
    m_skinPage.hide();
    show("HeroMainCanvs", false);
    show("FormInfoImg", false);
    show("BackImg");
    show("HeroInfoCanvs", tab != InfoSkins);
    showTabs();
    if (tab == InfoSkins) return m_skinPage.show(hero->Mark, HeroSkinPage::Worn);
    show("HeroInfoCanvs.SkillCanvs", tab == InfoValues);
    show("HeroInfoCanvs.AtrCanvs", tab == InfoValues);
    show("HeroInfoCanvs.AtrCanvs.BaseAtrCanvs");
    show("HeroInfoCanvs.AtrCanvs.MoreAtrCanvs", false);
    show("HeroInfoCanvs.BiographyCanvs", tab == InfoStory);
    _updateHeroLeft();
    _updateHeroAttr();
    _updateHeroSkill();
    const T_HeroManualInfo* entry = heroCampTables().GetHeroManualInfo(id);
    m_story.SetText(entry ? GetTextInfo(uint32_t(entry->LegendID)) : "");
}

int HeroManualFrame::shownIndex() const {
    const auto shown =
        std::ranges::find(m_manual, m_hero, [](const UI_HeroManualInfo& info) { return info.hero->Id; });
    return shown == m_manual.end() ? -1 : int(shown - m_manual.begin());
}

void HeroManualFrame::showOther(int step) {
    const int shown = shownIndex(), next = shown + step;
    if (shown >= 0 && next >= 0 && next < int(m_manual.size()))
        showInfo(m_manual[size_t(next)].hero->Id, m_infoTab);
}

void HeroManualFrame::_updateHeroLeft() {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(m_hero);
    if (!hero) return;
    auto* left = get<D_Canvas>("HeroInfoCanvs.LeftCanvs");
    auto* figure = left->Find<D_Image>("HeroImg");
    ShowHeroOnStage(figure, left->Find<D_Image>("BkImage"), *hero, m_glow);
    const T_HeroAwakeInfo* awakening = heroSkinTables().GetHeroAwarkInfo(hero->Id);
    const T_HeroInfo* awakened = awakening ? heroTables().GetHeroInfo(awakening->NextId) : nullptr;
    left->Show("ChangeSkinImg", awakened);
    if (m_awakened && awakened) figure->SetImage(awakened->Icon_a);
    left->SetText("NameCanvs.NameLabel", uint32_t(hero->NameID));
    SetHeroCamp(left->Find<D_Image>("CampImg"), hero);
    left->SetPicture("SourceCanvs.BkImg", GetHeroFlagResource(hero->Quality));
    left->SetText("LvlCanvs.LvlLabel", std::to_string(hero->MaxLvl));
    left->SetText("LvlCanvs.MaxLvlLabel", std::to_string(hero->MaxLvl));
    const int shown = shownIndex();
    left->Show("PreImg", shown > 0);
    left->Show("NextImg", shown >= 0 && shown + 1 < int(m_manual.size()));
    _updateManualChip(left->Find<D_Canvas>("ChipInfoCanvs"),
                      shown < 0 ? UI_HeroManualInfo() : m_manual[size_t(shown)]);
}

// Shows the hero's values at his highest level.
void HeroManualFrame::_updateHeroAttr() {
    const T_HeroInfo& hero = *heroTables().GetHeroInfo(m_hero);
    const std::pair<const char*, int32_t> values[] = {
        {"BaseAtrCanvs.AtkNumLabel", hero.Attack_Grow * (hero.MaxLvl - 1) + hero.Attack},
        {"BaseAtrCanvs.HpNumLabel", hero.HP_Grow * (hero.MaxLvl - 1) + hero.HP},
        {"BaseAtrCanvs.MoveSpeedNumLabel", hero.Move_Speed},
        {"MoreAtrCanvs.TenacityValue", hero.Tenacity},
        {"MoreAtrCanvs.HitValue", hero.Hit_DMG},
        {"MoreAtrCanvs.CritValue", hero.Crit},
        {"MoreAtrCanvs.DodgeValue", hero.Dodge},
        {"MoreAtrCanvs.RoquetValue", hero.Roquet}};
    for (auto [label, value] : values)
        setText(std::string("HeroInfoCanvs.AtrCanvs.") + label, std::to_string(value));
    setText("HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.AtkSpeedNumLabel", attackSpeedText(hero.Attack_Speed));
}

void HeroManualFrame::_updateHeroSkill() {
    const T_HeroInfo& hero = *heroTables().GetHeroInfo(m_hero);
    const auto skillAt = [&](int level) {
        return skillTables().GetSkillInfo(uint16_t(hero.Skill1), uint8_t(level));
    };
    // Goes back to the last level that the table has.
    while (m_skillLevel > 1 && !skillAt(m_skillLevel)) --m_skillLevel;
    const T_SkillInfo* skill = skillAt(m_skillLevel);
    auto* canvas = get<D_Canvas>("HeroInfoCanvs.SkillCanvs");
    canvas->Enable("BtnPre", m_skillLevel > 1);
    canvas->Enable("BtnNext", skill && m_skillLevel < MostSkillLevel && skillAt(m_skillLevel + 1));
    for (const char* part : {"IconImg", "NameLabel", "LvlLabel", "FateTipImg"}) canvas->Show(part, skill);
    if (!skill) return m_skillText.SetText("");
    canvas->SetPicture("IconImg", skill->Icon);
    canvas->SetText("NameLabel", uint32_t(skill->NameId));
    canvas->SetText("LvlLabel", levelTextApart(m_skillLevel));
    // The hero reaches levels above `levelByLearning` only by his fate.
    const int levelByLearning =
        heroTables().GetHeroSkillLevel(hero.Id, heroTables().GetHeroMaxSkillExp(hero.Id));
    canvas->Show("FateTipImg", m_skillLevel > levelByLearning);
    m_skillText.SetText(GetTextInfo(uint32_t(skill->TextId)));
}
