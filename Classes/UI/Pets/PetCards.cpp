#include "Classes/UI/Pets/PetCards.h"

#include "Classes/Data/PetTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

void showPet(D_Canvas* card, const T_HeroInfo& kind, bool owned) {
    card->SetPicture("Img", kind.Icon_a);
    card->Find<D_Image>("Img")->SetGray(!owned);
    card->SetText("Name", uint32_t(kind.NameID));
    card->SetPicture("Bg", petPicture("ui/res/Pet/pet_bg_%d.png", kind));
}

PetCardCount petCards(const Hero& pet) {
    const auto level = uint8_t(pet.GetLvl());
    const MSG_RESP_PETINFO_TEMP* record = GetMainPlayer()->GetPetInfoById(pet.GetBaseID());
    const T_PetLvlItem* row = petTables().GetPetLvlItem(level);
    const int itself = level == 1;
    return {.held = (record ? record->cards : 0) + itself,
            .needed = row ? row->cards + itself : PetCardCount::HighestLevel};
}

// Whether the player has fewer cards than the pet needs for all its further levels together.
static bool needsCards(const T_PetInfo& kind) {
    const MSG_RESP_PETINFO_TEMP* pet = GetMainPlayer()->GetPetInfoById(kind.Id);
    if (!pet) return true;
    int missing = -pet->cards;
    for (int level = pet->level; const auto* row = petTables().GetPetLvlItem(uint8_t(level)); ++level)
        missing += row->cards;
    return missing > 0;
}

bool anyPetNeedsCards() {
    for (auto [id, kind] : petTables().pets())
        if (!kind->FromID && needsCards(*kind)) return true;
    return false;
}

int PetCardCount::percent() const {
    if (needed == HighestLevel) return 0;
    return needed > 0 ? std::min(100, held * 100 / needed) : 100;
}

bool showPetCards(D_Canvas* canvas, const Hero& pet) {
    const PetCardCount cards = petCards(pet);
    canvas->SetText("Num", cards.needed == cards.HighestLevel
                               ? std::to_string(cards.held)
                               : formatText("%d/%d", cards.held, cards.needed));
    auto* bar = canvas->Find<D_Progress>("ProgressExp");
    bar->SetMaximum(100);
    bar->SetContentValue(cards.percent());
    canvas->Find<D_Image>("Img")->SetGray(!cards.areEnough());
    return cards.areEnough();
}

void showPetsHero(D_Canvas* canvas, const Hero* hero) {
    canvas->setVisible(hero && hero->GetHeroInfo());
    if (!canvas->isVisible()) return;
    canvas->SetPicture("Img", hero->GetHeroInfo()->Icon_s);
    canvas->SetText("Lvl", levelText(hero->GetLvl()));
}
