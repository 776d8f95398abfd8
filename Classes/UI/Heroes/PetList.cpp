#include "Classes/UI/Heroes/PetList.h"

#include <algorithm>
#include <vector>

#include "Classes/Data/Heroes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr int PerRow = 2;

// The id of the hero whom a pet follows; 0: none. A pet's own id is that of its kind.
uint32_t ownerOf(const Hero& pet) {
    const MSG_RESP_PETINFO_TEMP* record = GetMainPlayer()->GetPetInfoById(pet.GetBaseID());
    return record ? record->hero : 0;
}

}  // namespace

void PetList::attach(FormBase* frame, D_ListBox* list) {
    m_frame = frame;
    m_list = list;
}

void PetList::show(uint32_t hero) {
    m_hero = hero;
    std::vector<const Hero*> pets;
    if (hero)
        for (auto [id, pet] : GetMainPlayer()->GetPetList())
            if (pet->GetHeroInfo()) pets.push_back(pet);
    std::stable_sort(pets.begin(), pets.end(), SortHero);
    buildInPlace(m_list, (int(pets.size()) + PerRow - 1) / PerRow);
    for (int i = 0; i < m_list->Count() * PerRow; ++i) {
        auto* cell = m_list->Data(i / PerRow)->Find<D_Canvas>("Canvs_" + std::to_string(i % PerRow + 1));
        const Hero* pet = size_t(i) < pets.size() ? pets[size_t(i)] : nullptr;
        cell->setVisible(pet);
        if (!pet) continue;
        const uint32_t owner = ownerOf(*pet);
        cell->setTag(pet->GetID());
        cell->RemoveAllEvent();  // the list may have used the cell for another pet
        cell->SetToggle(true);   // else the second tap of a double tap would take the pet away again
        onTap(cell, m_frame, [this, id = uint16_t(pet->GetID())] { choose(id); });
        cell->SetText("Lvl", levelText(pet->GetLvl()));
        cell->SetPicture("Icon", pet->GetHeroInfo()->Icon_s);
        cell->SetPicture("Bk", petPicture("ui/res/Pet/add_item_ico_%d.png", *pet->GetHeroInfo()));
        for (const char* part : {"Icon", "Bk"}) cell->Find<D_Image>(part)->SetGray(owner && owner != hero);
        cell->Show("BkSel", owner == hero);
    }
}

void PetList::choose(uint16_t id) const {
    const Hero* pet = GetMainPlayer()->GetPetDateById(id);
    if (!pet || !m_hero) return;
    const uint32_t owner = ownerOf(*pet);
    if (owner && owner != m_hero) return AlertFrame::Instance()->Show(AlertTakePet, {id, m_hero}, m_frame);
    constexpr uint8_t noHero = 0;
    RequestPetPossessionHero(id, owner == m_hero ? noHero : uint8_t(m_hero));
}

const Hero* showPetOf(const Hero* hero, D_Canvas* card) {
    const Hero* pet = hero && hero->companion && hero->companion->GetHeroInfo() ? hero->companion : nullptr;
    card->SetText("SkillLvl", pet ? levelText(pet->GetLvl()) : "");
    card->SetPicture("PetBkg", pet ? petPicture("ui/res/Pet/pet_icon_%d.png", *pet->GetHeroInfo())
                                   : "ui/res/Pet/pet_icon_1.png");
    auto* icon = card->Find<D_Image>("IconImg");
    if (pet)
        icon->SetImage(pet->GetHeroInfo()->Icon_s);
    else
        icon->ClearImage();
    return pet;
}
