#include "Classes/UI/Pets/PetLessons.h"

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
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int LearnedSound = 903;
enum : uint32_t { TextNeedsLevel = 113039, TextNobodyToAdd = 34278 };

// The experience in a book or keepsake; 0: a pet can't learn from it, or the player doesn't have it.
int valueOf(uint16_t id) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item || CItemMgr::Instance()->GetItemNumByID(id) < 1) return 0;
    if (item->GroupType == ThingGroup) return item->Data;
    const T_HeroInfo* hero = item->GroupType == KeepsakeGroup ? GetItemMatchHeroDBInfo(id) : nullptr;
    return hero ? hero->Exp : 0;
}

// How many books each step moves while a button is held: a third of the chosen ones, from 1 to 10.
int hurry(int chosen, int) { return chosen < 3 ? 1 : std::min(chosen / 3, 10); }

}  // namespace

HeroBar PetSkillBar(uint16_t pet, int level, int64_t exp) {
    const auto endOf = [&](int l) {
        return l > 0 ? int64_t(petTables().GetPetSkillUpgradeExp(pet, uint8_t(l))) : 0;
    };
    // The last level has no end, and shows the full bar of the level before it.
    const bool isLast = level > 1 && level >= PetSkillLevels();
    if (isLast) --level;
    const int needed = int(endOf(level) - endOf(level - 1));
    return {.value = isLast ? needed : int(exp - endOf(level - 1)), .maximum = needed};
}

int PetSkillLevels() {
    int levels = 0;
    while (levels < UINT8_MAX && petTables().GetPetSkillLvlItem(uint8_t(levels + 1))) ++levels;
    return levels;
}

int _getPetMaxSkillLvl(const Hero& pet) {
    int cap = pet.GetSkillLvl();
    for (; cap < UINT8_MAX; ++cap) {
        const T_PetSkillLvlItem* next = petTables().GetPetSkillLvlItem(uint8_t(cap + 1));
        if (!next || next->Petlev > int(pet.GetLvl())) break;
    }
    return cap;
}

bool canPetLearn(const Hero& pet) { return pet.GetSkillLvl() < _getPetMaxSkillLvl(pet); }

void sayWhyPetCantLearn(const Hero& pet, uint32_t atTop) {
    const T_PetSkillLvlItem* next = petTables().GetPetSkillLvlItem(uint8_t(_getPetMaxSkillLvl(pet) + 1));
    say(next ? formatText(GetTextInfo(TextNeedsLevel), int(next->Petlev)) : GetTextInfo(atTop));
}

const Hero* PetLessons::pet() const { return player().GetPetDateById(m_pet); }

void PetLessons::attach(FormBase* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("UpGradeCanvs");
    m_lesson = m_page->Find<D_Canvas>("InfoCanvs");
    m_desk = m_lesson->Find<D_ListBox>("DevourListBox");
    m_bookTable = m_lesson->Find<D_ListBox>("BookTableListBox");
    m_teachers = m_page->Find<D_ListBox>("ChoiceCanvs.HeroListBox");
    m_shelf = m_page->Find<D_ListBox>("ChoiceCanvs.BookListBox");
    onTap(m_lesson->Find("HeroAdd"), frame, [this] { chooseSource(FromHeroes); });
    onTap(m_lesson->Find("PropsAdd"), frame, [this] { chooseSource(FromBooks); });
    onTap(m_lesson->Find("QuickAddCanvs"), frame, [this] { quickAdd(); });
    onTap(m_lesson->Find("UpgradeCanvs"), frame, [this] { askAndTeach(); });
    m_books.attach(frame, m_shelf,
                   {.value = valueOf,
                    .room = [this] { return int64_t(experienceToCap()); },
                    .sayEnough = [this] { sayFull(); },
                    .hurry = hurry},
                   [this] { showLesson(); });
}

void PetLessons::show(uint16_t pet) {
    m_pet = pet;
    m_page->setVisible(true);
    m_shown.show(*this->pet());
    m_desk->Build(int(m_chosen.slots.size()));
    for (int i = 0; i < m_desk->Count(); ++i) {
        D_Control* slot = m_desk->Data(i)->Find("ItemCanvs");
        slot->RemoveAllEvent();
        onTap(slot, m_frame, [this, i] {
            m_chosen.slots[size_t(i)] = 0;
            showLesson();
        });
    }
    chooseSource(FromHeroes);
}

void PetLessons::hide() {
    m_page->setVisible(false);
    stop();
}

void PetLessons::refresh() {
    m_shown.runs = m_shown.isBehind(*pet());
    showSources();
}

void PetLessons::chooseSource(Source source) {
    const bool books = source == FromBooks;
    m_source = source;
    m_chosen = {};
    m_lesson->Show("HeroAdd.BkgSelImg", !books);
    m_lesson->Show("PropsAdd.BkgSelImg", books);
    m_lesson->Show("QuickAddCanvs", !books);
    for (D_ListBox* list : {m_teachers, m_desk}) list->setVisible(!books);
    for (D_ListBox* list : {m_shelf, m_bookTable}) list->setVisible(books);
    std::vector<const T_ItemInfo*> shelf;
    GetDBItemsByType(SkillLessons, shelf);
    std::ranges::stable_sort(shelf, {}, [](const T_ItemInfo* book) {
        return std::tuple(book->ItemType != SkillBookKind, book->Quality, book->Id);
    });
    m_books.open(m_bookTable, int(m_chosen.slots.size()), shelf);
    showSources();
}

void PetLessons::showSources() {
    m_chosen.dropMissing();
    if (m_shown.runs) AudioManager::Instance()->PlayEffect(LearnedSound);
    const std::vector<const Hero*> teachers = teachersOf(nullptr);
    buildInPlace(m_teachers, int(teachers.size()));
    for (int i = 0; i < m_teachers->Count(); ++i) {
        const Hero& teacher = *teachers[size_t(i)];
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(teacher.GetID());
        cell->RemoveAllEvent();
        onTap(cell, m_frame, [this, id = uint32_t(teacher.GetID())] { choose(id); });
        showHeroHead(cell, teacher);
        cell->SetText("ExpLabel", formatText("+%d", teacher.GetHeroInfo()->Exp));
    }
    m_books.showShelf();
    showLesson();
}

int PetLessons::pending() const {
    if (m_source == FromBooks) return int(std::min<int64_t>(m_books.pending(), INT32_MAX));
    int sum = 0;
    for (uint32_t id : m_chosen.slots)
        if (const Hero* teacher = ownHero(id)) sum += teacher->GetHeroInfo()->Exp;
    return sum;
}

int PetLessons::experienceToCap() const {
    const Hero* pet = this->pet();
    if (!pet || !canPetLearn(*pet)) return 0;
    const int cap = _getPetMaxSkillLvl(*pet);
    return int(int64_t(petTables().GetPetSkillUpgradeExp(m_pet, uint8_t(cap - 1))) - pet->GetSkillExp());
}

void PetLessons::sayFull() const {
    if (const Hero* pet = this->pet())
        sayWhyPetCantLearn(*pet, Texts::CantLearnMore);
    else
        say(Texts::CantLearnMore);
}

void PetLessons::choose(uint32_t hero) {
    if (!m_chosen.has(hero) && pending() >= experienceToCap()) return sayFull();
    m_chosen.toggle(hero);
    showLesson();
}

void PetLessons::quickAdd() {
    const std::vector<uint32_t> found = m_chosen.suggest(m_teachers);
    for (uint32_t id : found) {
        choose(id);
        if (!m_chosen.has(id)) return;  // the pet can't learn more
    }
    if (found.empty() && m_teachers->Count()) say(TextNobodyToAdd);
}

// --- The chosen teachers, what they add, and the buttons

void PetLessons::showLesson() {
    const Hero* pet = this->pet();
    if (!pet || !m_page->isVisible()) return;
    const size_t teachers = showDesk(), others = greyChosenTeachers();
    const size_t chosen = teachers + (m_source == FromBooks ? m_books.chosen().size() : 0);
    showSkill(*pet);
    showExperience(*pet);
    m_lesson->Enable("UpgradeCanvs", chosen > 0 && pet->GetSkillLvl() < PetSkillLevels());
    m_lesson->Enable("QuickAddCanvs", chosen < m_chosen.slots.size() && others > 0);
}

size_t PetLessons::showDesk() {
    size_t teachers = 0;
    for (int i = 0; i < m_desk->Count(); ++i) {
        auto* cell = m_desk->Data(i)->Find<D_Canvas>("ItemCanvs");
        const Hero* teacher = ownHero(m_chosen.slots[size_t(i)]);
        cell->setTag(teacher ? teacher->GetID() : 0);
        cell->Show("HeroCanvs", teacher);
        if (teacher) showHeroHead(cell->Find<D_Canvas>("HeroCanvs"), *teacher);
        teachers += teacher != nullptr;
    }
    return teachers;
}

size_t PetLessons::greyChosenTeachers() {
    size_t others = 0;
    for (int i = 0; i < m_teachers->Count(); ++i) {
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        const bool chosen = m_chosen.has(uint32_t(cell->getTag()));
        cell->SetGray(chosen);
        others += !chosen;
    }
    return others;
}

void PetLessons::showSkill(const Hero& pet) {
    const T_HeroInfo& kind = *pet.GetHeroInfo();
    auto* face = m_lesson->Find<D_Canvas>("PetCanvs");
    face->SetPicture("Bk", petPicture("ui/res/Pet/add_item_ico_%d.png", kind));
    face->SetPicture("Icon", kind.Icon_s);
    face->SetText("Lvl", levelText(pet.GetLvl()));
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(kind.Skill1), uint8_t(m_shown.level));
    m_lesson->SetText("SkillName", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_lesson->SetText("SkillLvl", levelTextApart(m_shown.level));
}

// Shows the experience that the pet has, and what it would learn now.
void PetLessons::showExperience(const Hero& pet) {
    const int toLearn = pending();
    const auto fill = [&](const char* name, int value) {
        auto* bar = m_lesson->Find<D_Progress>(name);
        bar->SetMaximum(std::max(m_shown.bar.maximum, 1));
        bar->SetContentValue(std::min(value, m_shown.bar.maximum));
    };
    fill("ProCreate", m_shown.bar.value);
    fill("ProCreateAdd", m_shown.bar.value + toLearn);
    m_lesson->SetText("ExpNumLabel", formatText("%d/%d", m_shown.bar.value + toLearn, m_shown.bar.maximum));
    m_lesson->Show("ExpAddNumLabel", toLearn > 0);
    m_lesson->SetText("ExpAddNumLabel", formatText("+%d", toLearn));
    const int reached = std::min<int>(
        petTables().GetPetSkillLevel(m_pet, pet.GetSkillExp() + uint32_t(toLearn)), _getPetMaxSkillLvl(pet));
    const int levels = reached - pet.GetSkillLvl();
    m_lesson->SetText("SkillLvlAdd", levels > 0 ? formatText("+%d", levels) : "");
}

void PetLessons::update() {
    const Hero* pet = m_shown.runs ? this->pet() : nullptr;
    if (!pet) return;
    m_shown.step(*pet);
    showLesson();
}

// --- The lesson

void PetLessons::askAndTeach() {
    const auto ask = [this](int alert) { AlertFrame::Instance()->Show(alert, {}, m_frame); };
    if (m_source == FromBooks) {
        constexpr int common = 2;  // books of a higher quality are precious
        for (const ItemInfo& book : m_books.chosen())
            if (itemTables().GetItemDBInfo(book.id)->Quality > common) return ask(AlertPetBooksPrecious);
    } else if (!preciousAmong(m_chosen.slots).empty()) {
        return ask(AlertPetsPrecious);
    }
    if (pending() > experienceToCap()) return ask(AlertPetLearnsTooMuch);
    teach();
}

void PetLessons::teach() {
    if (!pet()) return;
    if (m_source == FromBooks) {
        m_books.give(m_pet, TeachPet);
        return;
    }
    const std::vector<uint32_t> teachers = m_chosen.ids();
    m_chosen = {};
    if (!teachers.empty()) RequestPetSkillUpGrade(m_pet, teachers);
    showLesson();
}
