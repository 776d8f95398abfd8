// The page of a pet's lessons: up to five heroes are used up to teach it, or up to five kinds of books.
#include <algorithm>

#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/PetTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroTeachers.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int LearnedSound = 903, PetBooks = 1, TeachPet = 6;
enum : uint32_t { TextNeedsLevel = 113039, TextNobodyToAdd = 34278 };

int valueOf(uint16_t id) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item || CItemMgr::Instance()->GetItemNumByID(id) < 1) return 0;
    if (item->GroupType == ThingGroup) return item->Data;
    const T_HeroInfo* hero = item->GroupType == KeepsakeGroup ? GetItemMatchHeroDBInfo(id) : nullptr;
    return hero ? hero->Exp : 0;
}

// How many books each step moves while a button is held: a third of the chosen ones, at most 10.
int hurry(int chosen, int) { return chosen < 3 ? 1 : std::min(chosen / 3, 10); }

}  // namespace

HeroBar PetSkillBar(uint16_t pet, int level, int64_t exp) {
    const auto end = [&](int l) {
        return l > 0 ? int64_t(petTables().GetPetSkillUpgradeExp(pet, uint8_t(l))) : 0;
    };
    const bool last = level > 1 && level >= PetSkillLevels();
    if (last) level -= 1;
    const int whole = int(end(level) - end(level - 1));
    return {last ? whole : int(exp - end(level - 1)), whole};
}

void PetFrame::initLessons() {
    find(m_lesson, "UpGradeCanvs.InfoCanvs");
    find(m_desk, "UpGradeCanvs.InfoCanvs.DevourListBox");
    find(m_bookTable, "UpGradeCanvs.InfoCanvs.BookTableListBox");
    find(m_teachers, "UpGradeCanvs.ChoiceCanvs.HeroListBox");
    find(m_shelf, "UpGradeCanvs.ChoiceCanvs.BookListBox");
    const std::string info = "UpGradeCanvs.InfoCanvs.";
    onClick(info + "HeroAdd", [this] { chooseKind(PetLearnsFromHeroes); });
    onClick(info + "PropsAdd", [this] { chooseKind(PetLearnsFromBooks); });
    onClick(info + "QuickAddCanvs", [this] { quickAdd(); });
    onClick(info + "UpgradeCanvs", [this] { lessonClick(); });
    m_books.attach(this, m_shelf,
                   {.value = valueOf,
                    .room = [this] { return int64_t(experienceToCap()); },
                    .sayEnough = [this] { sayFull(); },
                    .hurry = hurry},
                   [this] { showLesson(); });
}

void PetFrame::openLessons() {
    const Hero* pet = this->pet();
    if (!pet) return ChangeTab(PetTabList);
    m_shown.show(*pet);
    m_desk->Build(int(m_chosen.size()));
    for (int i = 0; i < m_desk->Count(); ++i) {
        D_Control* slot = m_desk->Data(i)->Find("ItemCanvs");
        slot->RemoveAllEvent();
        onTap(slot, this, [this, i] {
            m_chosen[size_t(i)] = 0;
            showLesson();
        });
    }
    chooseKind(PetLearnsFromHeroes);
}

void PetFrame::chooseKind(E_PetDevourType kind) {
    m_from = kind;
    const bool heroes = kind == PetLearnsFromHeroes;
    m_chosen = {};
    m_lesson->Show("HeroAdd.BkgSelImg", heroes);
    m_lesson->Show("PropsAdd.BkgSelImg", !heroes);
    m_lesson->Show("QuickAddCanvs", heroes);
    for (D_ListBox* list : {m_teachers, m_desk}) list->setVisible(heroes);
    for (D_ListBox* list : {m_shelf, m_bookTable}) list->setVisible(!heroes);
    std::vector<const T_ItemInfo*> books;
    GetDBItemsByType(PetBooks, books);
    std::stable_sort(books.begin(), books.end(), [](const T_ItemInfo* a, const T_ItemInfo* b) {
        const auto order = [](const T_ItemInfo& book) {
            return std::tuple(book.ItemType != SkillBookKind, book.Quality, book.Id);
        };
        return order(*a) < order(*b);
    });
    m_books.open(m_bookTable, int(m_chosen.size()), books);
    showTeachers();
}

void PetFrame::showTeachers() {
    if (!pet()) return ChangeTab(PetTabList);
    for (uint32_t& id : m_chosen)
        if (!ownHero(id)) id = 0;
    if (m_shown.runs) AudioManager::Instance()->PlayEffect(LearnedSound);
    const std::vector<const Hero*> teachers = teachersOf(nullptr);
    buildInPlace(m_teachers, int(teachers.size()));
    for (int i = 0; i < m_teachers->Count(); ++i) {
        const Hero& teacher = *teachers[size_t(i)];
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(teacher.GetID());
        cell->RemoveAllEvent();
        onTap(cell, this, [this, id = uint32_t(teacher.GetID())] { choose(id); });
        showHeroHead(cell, teacher);
        cell->SetText("ExpLabel", formatText("+%d", teacher.GetHeroInfo()->Exp));
    }
    m_books.showShelf();
    showLesson();
}

bool PetFrame::isChosen(uint32_t hero) const {
    return hero && std::find(m_chosen.begin(), m_chosen.end(), hero) != m_chosen.end();
}

int PetFrame::pending() const {
    if (m_from == PetLearnsFromBooks) return int(std::min<int64_t>(m_books.pending(), INT32_MAX));
    int sum = 0;
    for (uint32_t id : m_chosen)
        if (const Hero* teacher = ownHero(id)) sum += teacher->GetHeroInfo()->Exp;
    return sum;
}

// The experience until the highest skill level that the pet can reach at its own level.
int PetFrame::experienceToCap() const {
    const Hero* pet = this->pet();
    const int cap = pet ? std::min(_getPetMaxSkillLvl(*pet), PetSkillLevels()) : 0;
    if (!pet || cap <= pet->GetSkillLvl()) return 0;
    return int(int64_t(petTables().GetPetSkillUpgradeExp(m_pet, uint8_t(cap - 1))) - pet->GetSkillExp());
}

void PetFrame::sayFull() const {
    const Hero* pet = this->pet();
    const T_PetSkillLvlItem* next =
        pet ? petTables().GetPetSkillLvlItem(uint8_t(_getPetMaxSkillLvl(*pet) + 1)) : nullptr;
    say(next ? formatText(GetTextInfo(TextNeedsLevel), int(next->Petlev))
             : GetTextInfo(Texts::CantLearnMore));
}

void PetFrame::choose(uint32_t hero) {
    const bool chosen = isChosen(hero);
    if (!chosen && pending() >= experienceToCap()) return sayFull();
    const auto place = std::find(m_chosen.begin(), m_chosen.end(), chosen ? hero : 0);
    if (place != m_chosen.end()) *place = chosen ? 0 : hero;
    showLesson();
}

// Chooses teachers whom the player won't miss: heroes of the first level, and no purple fighters.
void PetFrame::quickAdd() {
    bool found = false;
    for (int i = 0; i < m_teachers->Count() && std::count(m_chosen.begin(), m_chosen.end(), 0u); ++i) {
        const auto id = uint32_t(m_teachers->Data(i)->Find("HeroCanvs")->getTag());
        const Hero* teacher = isChosen(id) ? nullptr : ownHero(id);
        if (!teacher || teacher->GetLvl() > 1) continue;
        if (teacher->fights() && teacher->GetHeroInfo()->Quality >= QualityPurple) continue;
        found = true;
        choose(id);
        if (!isChosen(id)) return;  // the pet can't learn more
    }
    if (!found && m_teachers->Count()) say(TextNobodyToAdd);
}

// --- The chosen teachers, what they add, and the buttons

void PetFrame::showLesson() {
    const Hero* pet = this->pet();
    if (!pet || m_tab != PetTabLessons) return;
    size_t taken = m_from == PetLearnsFromBooks ? m_books.chosen().size() : 0, left = 0;
    for (int i = 0; i < m_desk->Count(); ++i) {
        auto* cell = m_desk->Data(i)->Find<D_Canvas>("ItemCanvs");
        const Hero* teacher = ownHero(m_chosen[size_t(i)]);
        cell->setTag(teacher ? teacher->GetID() : 0);
        cell->Show("HeroCanvs", teacher);
        if (teacher) showHeroHead(cell->Find<D_Canvas>("HeroCanvs"), *teacher);
        taken += teacher != nullptr;
    }
    for (int i = 0; i < m_teachers->Count(); ++i) {
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        const bool chosen = isChosen(uint32_t(cell->getTag()));
        cell->SetGray(chosen);
        left += !chosen;
    }

    auto* face = m_lesson->Find<D_Canvas>("PetCanvs");
    face->SetPicture("Bk", petPicture("ui/res/Pet/add_item_ico_%d.png", *kind()));
    face->SetPicture("Icon", kind()->Icon_s);
    face->SetText("Lvl", levelText(pet->GetLvl()));
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(kind()->Skill1), uint8_t(m_shown.level));
    m_lesson->SetText("SkillName", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_lesson->SetText("SkillLvl", levelTextApart(m_shown.level));

    const int more = pending();
    const auto fill = [&](const char* name, int value) {
        auto* bar = m_lesson->Find<D_Progress>(name);
        bar->SetMaximum(std::max(m_shown.bar.maximum, 1));
        bar->SetContentValue(std::min(value, m_shown.bar.maximum));
    };
    fill("ProCreate", m_shown.bar.value);
    fill("ProCreateAdd", m_shown.bar.value + more);
    m_lesson->SetText("ExpNumLabel", formatText("%d/%d", m_shown.bar.value + more, m_shown.bar.maximum));
    m_lesson->Show("ExpAddNumLabel", more > 0);
    m_lesson->SetText("ExpAddNumLabel", formatText("+%d", more));
    const int reached = std::min<int>(
        petTables().GetPetSkillLevel(m_pet, pet->GetSkillExp() + uint32_t(more)), _getPetMaxSkillLvl(*pet));
    const int levels = reached - pet->GetSkillLvl();
    m_lesson->SetText("SkillLvlAdd", levels > 0 ? formatText("+%d", levels) : "");
    // Experience beyond the last level that the pet can reach now is lost.
    m_lesson->Find("ProCreateAdd")->setTag(more <= experienceToCap());

    m_lesson->Enable("UpgradeCanvs", taken > 0 && pet->GetSkillLvl() < PetSkillLevels());
    m_lesson->Enable("QuickAddCanvs", taken < m_chosen.size() && left > 0);
}

void PetFrame::LoadFrame() {
    const Hero* pet = m_shown.runs ? this->pet() : nullptr;
    if (!pet) return;
    m_shown.step(*pet);
    showLesson();
}

// --- The lesson

void PetFrame::lessonClick() {
    const auto ask = [this](int alert) { AlertFrame::Instance()->Show(alert, {}, this); };
    if (m_from == PetLearnsFromHeroes) {
        const auto isAskedFor = [](uint32_t id) {
            const Hero* hero = ownHero(id);
            return hero && isPrecious(*hero);
        };
        if (std::ranges::any_of(m_chosen, isAskedFor)) return ask(AlertPetsPrecious);
    } else {
        for (const ItemInfo& book : m_books.chosen())
            if (itemTables().GetItemDBInfo(book.id)->Quality > 2) return ask(AlertPetBooksPrecious);
    }
    if (pending() > experienceToCap()) return ask(AlertPetLearnsTooMuch);
    DoPetSkillUpGrade();
}

void PetFrame::DoPetSkillUpGrade() {
    if (!pet()) return;
    if (m_from == PetLearnsFromBooks) return void(m_books.give(m_pet, TeachPet));
    std::vector<uint32_t> teachers;
    std::copy_if(m_chosen.begin(), m_chosen.end(), std::back_inserter(teachers),
                 [](uint32_t id) { return id; });
    m_chosen = {};
    if (!teachers.empty()) RequestPetSkillUpGrade(m_pet, teachers);
    showLesson();
}
