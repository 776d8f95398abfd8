// Who follows the hero: his pet's skill, and the list from which he gets another one.
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PetMessages.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int AskTakePet = 85;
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

// The better ones have a frame of their own.
std::string frame(const char* pattern, const Hero& pet) {
    return formatText(pattern, pet.GetHeroInfo()->Quality == 2 ? 2 : 1);
}

std::vector<const Hero*> pets() {
    std::vector<const Hero*> pets;
    for (auto [id, pet] : GetMainPlayer()->GetPetList())
        if (pet->GetHeroInfo()) pets.push_back(pet);
    std::stable_sort(pets.begin(), pets.end(), SortHero);
    return pets;
}

// 0 for nobody.
int ownerOf(const Hero& pet) {
    const MSG_RESP_PETINFO_TEMP* record = GetMainPlayer()->GetPetInfoById(pet.GetBaseID());
    return record ? record->hero : 0;
}

}  // namespace

void HeroFrame::initPets() {
    m_pets = m_panels[PanelPet]->Find<D_ListBox>("PetListBox");
    onClick(m_panels[PanelPet]->Find("ChangeCanvs"), &HeroFrame::_petChangeClickEvt);
    m_panels[PanelPet]->Find<D_Label>("InfoCanvs.NoPetTip")->SetTextId(TextNoPet);
}

void HeroFrame::ReflashPetList(bool) {
    const Hero* hero = this->hero();
    if (!IsShow() || m_tab != HeroTabInfo || !hero) return;
    constexpr int perRow = 2;
    const std::vector<const Hero*> all = pets();
    m_pets->Build((int(all.size()) + perRow - 1) / perRow, true, m_pets->GetViewOffset());
    for (int i = 0; i < m_pets->Count() * perRow; ++i) {
        auto* cell = m_pets->Data(i / perRow)->Find<D_Canvas>("Canvs_" + std::to_string(i % perRow + 1));
        cell->setVisible(size_t(i) < all.size());
        if (size_t(i) >= all.size()) continue;
        const Hero& pet = *all[size_t(i)];
        const int owner = ownerOf(pet);
        onClick(cell, &HeroFrame::_petListEvt);
        cell->setTag(pet.GetID());
        cell->Find<D_Label>("Lvl")->SetText(formatText("Lv%d", pet.GetLvl()));
        auto *icon = cell->Find<D_Image>("Icon"), *back = cell->Find<D_Image>("Bk");
        icon->SetImage(pet.GetHeroInfo()->Icon_s);
        back->SetImage(frame("ui/res/Pet/add_item_ico_%d.png", pet));
        for (D_Image* image : {icon, back}) image->SetGray(owner && owner != hero->GetID());
        cell->Find("BkSel")->setVisible(owner == hero->GetID());
    }

    const Hero* pet = hero->companion && hero->companion->GetHeroInfo() ? hero->companion : nullptr;
    const T_SkillInfo* skill = pet ? StaticDB::Instance()->GetSkillInfo(pet->GetSkillId()) : nullptr;
    D_Canvas *panel = m_panels[PanelPet], *selector = m_selectors[PanelPet];
    selector->Find<D_Image>("PetBkg")->SetImage(pet ? frame("ui/res/Pet/pet_icon_%d.png", *pet)
                                                    : "ui/res/Pet/pet_icon_1.png");
    auto* icon = selector->Find<D_Image>("IconImg");
    pet ? icon->SetImage(pet->GetHeroInfo()->Icon_s) : icon->ClearImage();
    selector->Find<D_Label>("SkillLvl")->SetText(pet ? formatText("Lv%d", pet->GetLvl()) : "");
    panel->Find<D_Label>("InfoCanvs.NameLabel")->SetText(skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    panel->Find<D_Label>("InfoCanvs.LvlLabel")->SetText(skill ? formatText("Lv%d", pet->GetSkillLvl()) : "");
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

void HeroFrame::_petListEvt(D_Control* cell) {
    const Hero *hero = this->hero(), *pet = GetMainPlayer()->GetPetDateById(uint16_t(cell->getTag()));
    if (!hero || !pet) return;
    const int owner = ownerOf(*pet);
    if (owner && owner != hero->GetID())
        return AlertFrame::Instance()->Show(AskTakePet, {pet->GetID(), hero->GetID()}, this);
    RequestPetPossessionHero(uint16_t(pet->GetID()), uint8_t(owner ? 0 : hero->GetID()));
}

void HeroFrame::_petChangeClickEvt(D_Control*) {
    if (!m_panels[PanelPet]->Find("InfoCanvs")->isVisible()) return _setPetListVisible(false);
    if (!GetMainPlayer()->GetBuildingByBaseId(EggLoft))
        return MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNeedsLoft);
    if (m_pets->Count()) return _setPetListVisible(true);
    Screens::show("PetHatcheryFrame");
}
