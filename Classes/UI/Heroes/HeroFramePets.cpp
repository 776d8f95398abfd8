// Who follows the hero: his pet's skill, and the list from which he gets another one.
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

constexpr uint16_t EggLoft = 77;
enum : uint32_t {
    TextNoPet = 113057,
    TextChoose = 113058,
    TextPet = 113033,
    TextBack = 34669,
    TextChange = 34301,
    TextHatch = 113002,
    TextNeedsLoft = 113050,
};

}  // namespace

void HeroFrame::initPets() {
    m_pets = m_panels[PanelPet]->Find<D_ListBox>("PetListBox");
    m_petChoice.attach(this, m_pets);
    onClick(m_panels[PanelPet]->Find("ChangeCanvs"), &HeroFrame::_petChangeClickEvt);
    m_panels[PanelPet]->Find<D_Label>("InfoCanvs.NoPetTip")->SetTextId(TextNoPet);
}

void HeroFrame::ReflashPetList(bool) {
    const Hero* hero = this->hero();
    if (!IsShow() || m_tab != HeroTabInfo || !hero) return;
    m_petChoice.show(m_hero);

    const Hero* pet = hero->companion && hero->companion->GetHeroInfo() ? hero->companion : nullptr;
    const T_SkillInfo* skill = pet ? skillTables().GetSkillInfo(pet->GetSkillId()) : nullptr;
    D_Canvas *panel = m_panels[PanelPet], *selector = m_selectors[PanelPet];
    selector->Find<D_Image>("PetBkg")->SetImage(pet ? PetChoice::frame("ui/res/Pet/pet_icon_%d.png", *pet)
                                                    : "ui/res/Pet/pet_icon_1.png");
    auto* icon = selector->Find<D_Image>("IconImg");
    pet ? icon->SetImage(pet->GetHeroInfo()->Icon_s) : icon->ClearImage();
    selector->Find<D_Label>("SkillLvl")->SetText(pet ? levelText(pet->GetLvl()) : "");
    panel->Find<D_Label>("InfoCanvs.NameLabel")->SetText(skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    panel->Find<D_Label>("InfoCanvs.LvlLabel")->SetText(skill ? levelText(pet->GetSkillLvl()) : "");
    m_petText.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    panel->Find("InfoCanvs.NoPetTip")->setVisible(!pet);
    panel->Find<D_Image>("ChangeCanvs.Img")->SetGray(!pet && !GetMainPlayer()->GetBuildingByBaseId(EggLoft));
    _setPetListVisible(!pet);
}

void HeroFrame::_setPetListVisible(bool list) {
    const Hero* hero = this->hero();
    const bool has = hero && hero->companion;
    list = list && m_pets->Count() > 0;
    D_Canvas* panel = m_panels[PanelPet];
    m_pets->setVisible(list);
    panel->Find("InfoCanvs")->setVisible(!list);
    panel->Find("ChangeCanvs")->setVisible(!list || has);
    panel->Find<D_Label>("ChangeCanvs.Label")->SetTextId(list ? TextBack : has ? TextChange : TextHatch);
    if (m_panel == PanelPet)
        m_base->Find<D_Label>("InfoBkg.SelectNameLabel")->SetTextId(list ? TextChoose : TextPet);
}

void HeroFrame::_petChangeClickEvt(D_Control*) {
    if (!m_panels[PanelPet]->Find("InfoCanvs")->isVisible()) return _setPetListVisible(false);
    if (!GetMainPlayer()->GetBuildingByBaseId(EggLoft)) return say(TextNeedsLoft);
    if (m_pets->Count()) return _setPetListVisible(true);
    Screens::show("PetHatcheryFrame");
}
