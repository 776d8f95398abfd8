#include "Classes/UI/Heroes/HeroBasePage.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextSources = 2043, TextAttributes = 34582, TextBack = 34689 };

// The names of the panels and of the icons that open them, in the order of `Panel`.
constexpr const char* panelNames[] = {"SkillInfoCanvs", "TalentCanvs", "PetInfoCanvs", "AttrCanvs"};
constexpr const char* selectorNames[] = {"SkillInfoCanvs", "TalentCanvs", "PetCanvs", "AttrCanvs"};
static_assert(std::size(panelNames) == HeroBasePage::PanelCount &&
              std::size(selectorNames) == HeroBasePage::PanelCount);

// The labels of the hero's values in the last panel.
struct Value {
    const char* label;
    Hero_Attr attribute;
};
constexpr Value values[] = {
    {"BaseAtrCanvs.AtkNumLabel", AttrAttack},          {"BaseAtrCanvs.HpNumLabel", AttrMaxHP},
    {"BaseAtrCanvs.MoveSpeedNumLabel", AttrMoveSpeed}, {"MoreAtrCanvs.TenacityValue", AttrTenacity},
    {"MoreAtrCanvs.HitValue", AttrHitDamage},          {"MoreAtrCanvs.DodgeValue", AttrDodge},
    {"MoreAtrCanvs.RoquetValue", AttrRoquet},          {"MoreAtrCanvs.CritValue", AttrCritical}};

// Shows a bonus behind a value. The value doesn't contain the bonus.
void showBonus(D_Canvas* panel, const char* valueLabel, const char* bonusLabel, int bonus) {
    auto* label = panel->Find<D_Label>(bonusLabel);
    label->SetText(bonus > 0 ? formatText("+%d", bonus) : "");
    constexpr float gap = 10;
    placeBehind(panel->Find<D_Label>(valueLabel), label, gap);
}

}  // namespace

const Hero* HeroBasePage::hero() const { return ownHero(m_hero); }

void HeroBasePage::attach(FormBase* frame, D_Canvas* page) {
    m_page = page;
    for (size_t i = 0; i < m_panels.size(); ++i) {
        m_panels[i] = page->Find<D_Canvas>(panelNames[i]);
        m_selectors[i] = page->Find<D_Canvas>(std::string("SkillChangeCanvs.") + selectorNames[i]);
        m_selectorPlaces[i] = m_selectors[i];
        onTap(m_selectors[i], frame, [this, i] { open(Panel(i)); });
    }
    D_Canvas* skill = m_panels[PanelSkill];
    m_skillText.attach(skill, {.label = "CommentLabel", .text = "ScrollLabComment"});
    skill->SetText("UpgradeCanvs.UpgradeLabel", Texts::Practice);
    onTap(skill->Find("UpgradeCanvs"), frame, [this] { m_lessons(); });
    m_talents.attach(frame, m_panels[PanelTalent], m_selectors[PanelTalent]);
    m_pets.attach(frame, m_panels[PanelPet], m_selectors[PanelPet]);
    m_pets.onTurn([this] { showTitle(); });

    D_Canvas* attributes = m_panels[PanelAttributes];
    const auto showMore = [attributes](bool more) {
        attributes->Show("BaseAtrCanvs", !more);
        attributes->Show("MoreAtrCanvs", more);
    };
    onTap(attributes->Find("BaseAtrCanvs.BtnToMore"), frame, [showMore] { showMore(true); });
    onTap(attributes->Find("MoreAtrCanvs.BtnToBase"), frame, [showMore] { showMore(false); });
    onTap(attributes->Find("BaseAtrCanvs.BtnAddMore"), frame, [this] { m_sources(); });
    constexpr std::pair<const char*, uint32_t> texts[] = {{"BaseAtrCanvs.BtnToMore.Label", Texts::More},
                                                          {"BaseAtrCanvs.BtnAddMore.Label", TextSources},
                                                          {"MoreAtrCanvs.BtnToBase.Label", TextBack},
                                                          {"BaseAtrCanvs.Atk", Texts::Damage},
                                                          {"BaseAtrCanvs.Hp", Texts::HitPoints},
                                                          {"BaseAtrCanvs.AtkSpeed", Texts::AttackPause},
                                                          {"BaseAtrCanvs.MoveSpeed", Texts::WalkingSpeed},
                                                          {"MoreAtrCanvs.Tenacity", Texts::Tenacity},
                                                          {"MoreAtrCanvs.Hit", Texts::Force},
                                                          {"MoreAtrCanvs.Crit", Texts::LuckyBlows},
                                                          {"MoreAtrCanvs.Dodge", Texts::Dodge},
                                                          {"MoreAtrCanvs.Roquet", Texts::Parry}};
    for (auto [label, text] : texts) attributes->SetText(label, text);
    attributes->Show("MoreAtrCanvs", false);
}

void HeroBasePage::setVisible(bool visible) { m_page->setVisible(visible); }

void HeroBasePage::show(const Hero& hero, bool keep) {
    m_hero = uint32_t(hero.GetID());
    if (!keep) m_panel = PanelSkill;
    _HeroInfo_RefreshSkill(hero);
    m_talents.show(hero);
    _HeroInfo_RefreshAttr(hero);
    m_pets.show(hero);

    // Heroes who never fight have neither talents nor a pet, and the two remaining icons are placed beside
    // each other.
    const bool fights = hero.fights();
    for (size_t panel : {PanelTalent, PanelPet}) m_selectors[panel]->setVisible(fights);
    const auto place = [this](Panel panel, Panel at) {
        m_selectors[panel]->setPositionX(m_selectorPlaces[at].x());
    };
    place(PanelSkill, fights ? PanelSkill : PanelTalent);
    place(PanelAttributes, fights ? PanelAttributes : PanelPet);
    const bool hasPanel = fights || m_panel == PanelAttributes;
    open(hasPanel ? m_panel : PanelSkill);
}

void HeroBasePage::ReflashPetList(const Hero& hero) { m_pets.show(hero); }

void HeroBasePage::open(Panel panel) {
    const Hero* hero = this->hero();
    const bool fights = hero && hero->fights();
    if (!fights && (panel == PanelTalent || panel == PanelPet)) return;
    if (panel != PanelTalent) m_talents._resetSkillActionCanvas();
    m_panel = panel;
    for (size_t i = 0; i < m_panels.size(); ++i) {
        m_panels[i]->setVisible(i == size_t(panel));
        m_selectors[i]->Show("SelectBkgImg", i == size_t(panel));
    }
    m_page->SetPicture("InfoBkg.BkgImg",
                       panel == PanelPet ? "ui/res/Pet/title_2.png" : "ui/res/hero/skillChangeNamebg.png");
    if (panel == PanelPet) m_pets._setPetListVisible(!hero->companion);
    showTitle();
}

void HeroBasePage::showTitle() {
    const uint32_t titles[] = {Texts::HeroSkill, Texts::Talent, m_pets.title(), TextAttributes};
    static_assert(std::size(titles) == PanelCount);
    m_page->SetText("InfoBkg.SelectNameLabel", titles[m_panel]);
}

// --- The hero's skill

void HeroBasePage::_HeroInfo_RefreshSkill(const Hero& hero) {
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero.GetSkillId());
    if (!skill) return;
    const bool fights = hero.fights();
    D_Canvas *panel = m_panels[PanelSkill], *selector = m_selectors[PanelSkill];
    panel->Find("UpgradeCanvs")->setVisible(fights);
    for (D_Canvas* shown : {panel, selector}) shown->Find<D_Image>("IconImg")->SetImage(skill->Icon);
    selector->Find<D_Label>("SkillLvl")->SetText(fights ? levelText(skill->Lvl) : "");
    const HeroBar bar = HeroSkillBar(hero.GetBaseID(), hero.GetSkillLvl(), hero.GetSkillExp());
    auto* progress = panel->Find<D_Progress>("ProgressExp");
    progress->SetMaximum(bar.maximum);
    progress->SetContentValue(bar.value);
    panel->Find<D_Label>("ExpNumLabel")->SetText(bar.text());
    panel->Find<D_Label>("NameLabel")->SetTextId(uint32_t(skill->NameId));
    m_skillText.SetText(GetTextInfo(uint32_t(skill->TextId)));
}

// --- The hero's values

void HeroBasePage::_HeroInfo_RefreshAttr(const Hero& hero) {
    D_Canvas* panel = m_panels[PanelAttributes];
    for (const Value& value : values)
        panel->Find<D_Label>(value.label)->SetText(std::to_string(hero.GetAttr(value.attribute)));
    auto* base = panel->Find<D_Canvas>("BaseAtrCanvs");
    base->SetText("AtkSpeedNumLabel", attackSpeedText(hero.GetAttr(AttrAttackSpeed)));
    showBonus(base, "AtkNumLabel", "AtkNumAddLabel", hero.GetAttr(AttrAttackAdd));
    showBonus(base, "HpNumLabel", "HpNumAddLabel", hero.GetAttr(AttrHpAdd));
}
