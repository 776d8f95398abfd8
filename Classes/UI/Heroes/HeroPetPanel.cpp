#include "Classes/UI/Heroes/HeroPetPanel.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

enum : uint32_t { TextNoPet = 113057, TextChoose = 113058, TextPet = 113033 };

}  // namespace

const Hero* HeroPetPanel::hero() const { return GetMainPlayer()->GetHeroById(m_hero); }

void HeroPetPanel::attach(FormBase* frame, D_Canvas* panel, D_Canvas* selector) {
    m_panel = panel;
    m_selector = selector;
    m_petBox = panel->Find<D_ListBox>("PetListBox");
    m_pets.attach(frame, m_petBox);
    m_text.attach(panel->Find<D_Canvas>("InfoCanvs"), {.label = "CommentLabel", .text = "ScrollLabComment"});
    panel->SetText("InfoCanvs.NoPetTip", TextNoPet);
    onTap(panel->Find("ChangeCanvs"), frame, [this] { change(); });
}

void HeroPetPanel::show(const Hero& hero) {
    m_hero = uint32_t(hero.GetID());
    m_pets.show(m_hero);

    const Hero* pet = showPetOf(&hero, m_selector);
    const T_SkillInfo* skill = pet ? skillTables().GetSkillInfo(pet->GetSkillId()) : nullptr;
    constexpr uint8_t faint = 110;
    m_selector->Find<D_Image>("PetBkg")->setOpacity(pet ? 255 : faint);
    m_panel->SetText("InfoCanvs.NameLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_panel->SetText("InfoCanvs.LvlLabel", skill ? levelTextApart(pet->GetSkillLvl()) : "");
    m_text.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    m_panel->Show("InfoCanvs.NoPetTip", !pet);
    m_panel->Find<D_Image>("ChangeCanvs.Img")
        ->SetGray(!pet && !GetMainPlayer()->GetBuildingByBaseId(Houses::EggLoft));
    _setPetListVisible(!pet);
}

void HeroPetPanel::_setPetListVisible(bool visible) {
    const Hero* hero = this->hero();
    const bool hasPet = hero && hero->companion;
    const bool listOpens = visible && m_petBox->Count() > 0;
    m_petBox->setVisible(listOpens);
    m_panel->Show("InfoCanvs", !listOpens);
    // The button switches between the hero's pet and the list. Without any pets, it leads to the Egg Loft.
    const uint32_t labelBesidePet = hasPet ? Texts::Replace : Texts::NewEggs;
    m_panel->Show("ChangeCanvs", !listOpens || hasPet);
    m_panel->SetText("ChangeCanvs.Label", listOpens ? Texts::Back : labelBesidePet);
    m_turned();
}

uint32_t HeroPetPanel::title() const { return m_petBox->isVisible() ? TextChoose : TextPet; }

void HeroPetPanel::change() {
    const bool isListOpen = !m_panel->Find("InfoCanvs")->isVisible();
    if (isListOpen) return _setPetListVisible(false);
    if (!GetMainPlayer()->GetBuildingByBaseId(Houses::EggLoft)) return say(whyNoHouse(Houses::EggLoft));
    if (m_petBox->Count()) return _setPetListVisible(true);
    Screens::show("PetHatcheryFrame");
}
