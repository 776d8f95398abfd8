// What a hero can do: four panels, and the icons that choose between them. Talents and pets have their own.
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextSkill = 31359, TextTalent = 31360, TextAttributes = 34582 };
constexpr const char* panelNames[] = {"SkillInfoCanvs", "TalentCanvs", "PetInfoCanvs", "AttrCanvs"};
constexpr const char* selectorNames[] = {"SkillInfoCanvs", "TalentCanvs", "PetCanvs", "AttrCanvs"};

struct Value {
    const char* label;
    Hero_Attr attribute;
};
constexpr Value values[] = {{"BaseAtrCanvs.AtkNumLabel", AttrAttack},
                            {"BaseAtrCanvs.HpNumLabel", AttrMaxHP},
                            {"BaseAtrCanvs.AtkSpeedNumLabel", AttrAttackSpeed},
                            {"BaseAtrCanvs.MoveSpeedNumLabel", AttrMoveSpeed},
                            {"MoreAtrCanvs.TenacityValue", AttrTenacity},
                            {"MoreAtrCanvs.HitValue", Hero_Attr(AttrTenacity + 1)},
                            {"MoreAtrCanvs.DodgeValue", Hero_Attr(AttrTenacity + 2)},
                            {"MoreAtrCanvs.RoquetValue", Hero_Attr(AttrTenacity + 3)},
                            {"MoreAtrCanvs.CritValue", Hero_Attr(AttrTenacity + 4)}};

void addBonus(D_Canvas* page, const char* number, const char* bonus, int value) {
    auto *base = page->Find<D_Label>(number), *more = page->Find<D_Label>(bonus);
    more->SetText(value > 0 ? formatText("+%d", value) : "");
    placeBehind(base, more, 10);
}

}  // namespace

void HeroFrame::initPanels() {
    for (size_t i = 0; i < m_panels.size(); ++i) {
        m_panels[i] = m_base->Find<D_Canvas>(panelNames[i]);
        m_selectors[i] = m_base->Find<D_Canvas>(std::string("SkillChangeCanvs.") + selectorNames[i]);
        m_selectors[i]->setTag(int(i));
        m_selectorPlaces[i] = m_selectors[i]->getPositionX();
        onClick(m_selectors[i], &HeroFrame::_panelClickEvt);
    }
    D_Canvas* skill = m_panels[PanelSkill];
    onClick(skill->Find("UpgradeCanvs"), &HeroFrame::_skillUpgradeClickEvt);
    m_skillText.attach(skill, "CommentLabel", "ScrollLabComment", "UpSignImg", "DownSignImg");
    m_petText.attach(m_panels[PanelPet]->Find<D_Canvas>("InfoCanvs"), "CommentLabel", "ScrollLabComment",
                     "UpSignImg", "DownSignImg");

    D_Canvas* attributes = m_panels[PanelAttributes];
    for (const char* button : {"BaseAtrCanvs.BtnToMore", "BaseAtrCanvs.BtnAddMore", "MoreAtrCanvs.BtnToBase"})
        onClick(attributes->Find(button), &HeroFrame::_attrPageClickEvt);
    const std::pair<const char*, uint32_t> texts[] = {{"BaseAtrCanvs.BtnToMore.Label", 34688},
                                                      {"BaseAtrCanvs.BtnAddMore.Label", 2043},
                                                      {"MoreAtrCanvs.BtnToBase.Label", 34689},
                                                      {"BaseAtrCanvs.Atk", 1007},
                                                      {"BaseAtrCanvs.Hp", 1001},
                                                      {"BaseAtrCanvs.AtkSpeed", 34120},
                                                      {"BaseAtrCanvs.MoveSpeed", 34034},
                                                      {"MoreAtrCanvs.Tenacity", 34574},
                                                      {"MoreAtrCanvs.Hit", 34573},
                                                      {"MoreAtrCanvs.Crit", 34572},
                                                      {"MoreAtrCanvs.Dodge", 34571},
                                                      {"MoreAtrCanvs.Roquet", 34570}};
    for (auto [label, text] : texts) attributes->SetText(label, text);
    attributes->Show("MoreAtrCanvs", false);
    skill->Find<D_Label>("UpgradeCanvs.UpgradeLabel")->SetTextId(34662);
    initTalents();
    initPets();
}

void HeroFrame::_HeroInfo_RefreshBaseInfo() {
    const Hero* hero = this->hero();
    if (!IsShow() || !hero || !hero->GetHeroInfo()) return;
    _HeroInfo_RefreshSkill();
    _HeroInfo_RefreshTalent();
    _HeroInfo_RefreshAttr();
    ReflashPetList(false);

    // Who never fights has neither talents nor a pet, and the icons that are left move together.
    const bool fights = !hero->GetHeroInfo()->UnFight;
    for (int panel : {PanelTalent, PanelPet}) {
        m_selectors[size_t(panel)]->setVisible(fights);
        if (!fights) m_panels[size_t(panel)]->setVisible(false);
    }
    m_selectors[PanelSkill]->setPositionX(m_selectorPlaces[fights ? PanelSkill : PanelTalent]);
    m_selectors[PanelAttributes]->setPositionX(m_selectorPlaces[fights ? PanelAttributes : PanelPet]);
    const auto shown =
        std::find_if(m_panels.begin(), m_panels.end(), [](D_Canvas* p) { return p->isVisible(); });
    _changeHeroBaseInfoSubTab(shown == m_panels.end() ? PanelSkill : Panel(shown - m_panels.begin()));
}

void HeroFrame::_panelClickEvt(D_Control* icon) { _changeHeroBaseInfoSubTab(Panel(icon->getTag())); }

void HeroFrame::_changeHeroBaseInfoSubTab(Panel panel) {
    const Hero* hero = this->hero();
    const bool fights = hero && hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight;
    if (!fights && (panel == PanelTalent || panel == PanelPet)) return;
    if (panel != PanelTalent) _resetSkillActionCanvas();
    m_panel = panel;
    for (int i = 0; i < 4; ++i) m_panels[size_t(i)]->setVisible(i == panel);
    m_base->Find<D_Image>("InfoBkg.BkgImg")
        ->SetImage(panel == PanelPet ? "ui/res/Pet/title_2.png" : "ui/res/hero/skillChangeNamebg.png");
    auto* title = m_base->Find<D_Label>("InfoBkg.SelectNameLabel");
    if (panel == PanelSkill) title->SetTextId(TextSkill);
    if (panel == PanelTalent) title->SetTextId(TextTalent);
    if (panel == PanelAttributes) title->SetTextId(TextAttributes);
    if (panel == PanelPet) _setPetListVisible(!hero->companion);
    _ShowSkillSelect(panel);
}

void HeroFrame::_ShowSkillSelect(Panel panel) {
    for (int i = 0; i < 4; ++i) m_selectors[size_t(i)]->Find("SelectBkgImg")->setVisible(i == panel);
}

// --- His skill

void HeroFrame::_HeroInfo_RefreshSkill() {
    const Hero* hero = this->hero();
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero->GetSkillId());
    if (!skill) return;
    const bool fights = !hero->GetHeroInfo()->UnFight;
    D_Canvas *panel = m_panels[PanelSkill], *selector = m_selectors[PanelSkill];
    panel->Find("UpgradeCanvs")->setVisible(fights);
    selector->Find<D_Image>("IconImg")->SetImage(skill->Icon);
    selector->Find<D_Label>("SkillLvl")->SetText(fights ? levelText(skill->Lvl) : "");
    const HeroBar bar = HeroSkillBar(hero->GetBaseID(), hero->GetSkillLvl(), hero->GetSkillExp());
    auto* progress = panel->Find<D_Progress>("ProgressExp");
    progress->SetMaximum(bar.maximum);
    progress->SetContentValue(bar.value);
    panel->Find<D_Label>("ExpNumLabel")->SetText(bar.text());
    panel->Find<D_Label>("NameLabel")->SetTextId(uint32_t(skill->NameId));
    m_skillText.SetText(GetTextInfo(uint32_t(skill->TextId)));
}

void HeroFrame::_skillUpgradeClickEvt(D_Control*) {
    HeroHandleFrame::Instance()->SetReturnFrame(nullptr);
    ChangeTab(HeroTabDevour);
}

// --- His values

void HeroFrame::_HeroInfo_RefreshAttr() {
    const Hero* hero = this->hero();
    D_Canvas* panel = m_panels[PanelAttributes];
    for (const Value& value : values)
        panel->Find<D_Label>(value.label)->SetText(std::to_string(hero->GetAttr(value.attribute)));
    auto* base = panel->Find<D_Canvas>("BaseAtrCanvs");
    addBonus(base, "AtkNumLabel", "AtkNumAddLabel", hero->GetAttr(AttrAttackAdd));
    addBonus(base, "HpNumLabel", "HpNumAddLabel", hero->GetAttr(AttrHpAdd));
}

void HeroFrame::_attrPageClickEvt(D_Control* button) {
    if (button->GetName() == "BtnAddMore") return _showAddMoreAttribute();
    const bool more = button->GetName() == "BtnToMore";
    m_panels[PanelAttributes]->Find("BaseAtrCanvs")->setVisible(!more);
    m_panels[PanelAttributes]->Find("MoreAtrCanvs")->setVisible(more);
}
