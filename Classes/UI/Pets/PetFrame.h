// The window of pets: a list, what pets do together (PetFrameHabits.cpp), one pet and its hero
// (PetFrameInfo.cpp), and its lessons (PetFrameLessons.cpp).
#pragma once

#include <array>
#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/BookFeeder.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class D_ListBox;
class Hero;
struct T_HeroInfo;
struct T_PetAddInfo;
struct T_PetInfo;

enum E_PetFrameTab {
    PetTabList = 1,
    PetTabHabits = 2,
    PetTabInfo = 3,
    PetTabPossession = 4,
    PetTabLessons = 5
};
enum E_PetDevourType { PetLearnsFromHeroes = 1, PetLearnsFromBooks = 2 };

// The bar with a pet's skill experience.
HeroBar PetSkillBar(uint16_t pet, int level, int64_t exp);

class PetFrame : public FormBase, public Refreshable {
public:
    PetFrame() : FormBase("pet.xml") {}
    static PetFrame* Instance() { return single<PetFrame>(); }

    void Show() override;
    void ShowFor(const ScreenTarget& target) override;
    // Opens the page on which the player chooses the pet's hero.
    void ShowPet(uint16_t pet) { ShowPetUpdate(pet, PetTabPossession); }
    void ShowPetUpdate(uint16_t pet, E_PetFrameTab tab);
    void ShowFrame() override;
    void ChangeTab(E_PetFrameTab tab);
    // Called when something about the pets has changed.
    void Refresh() override;
    // Starts the lesson, once the player has answered all questions with yes.
    void DoPetSkillUpGrade();
    // Lets the pet follow the hero, or no longer.
    void _doPossessionHero(uint32_t hero);
    void LoadFrame() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    Hero* pet() const;  // null for one that the player doesn't have
    const T_HeroInfo* kind() const;
    void showTab();
    void back();
    void turn(int step);
    std::vector<uint16_t> listed() const;

    // --- The list
    void _updateMain();

    // --- What pets do together
    void initHabits();
    void _updateAdd();
    void explainHabit(const T_PetAddInfo& habit, int level, const D_Control* icon);

    // --- One pet
    void initInfo();
    void _updateInfo();
    void showLeftPane();
    void showPractice();
    void practiceClick();
    void markHeroes();
    void askUpgrade();
    void upgrade();

    // --- Lessons for a pet
    void initLessons();
    void openLessons();
    void showTeachers();
    void chooseKind(E_PetDevourType kind);
    bool isChosen(uint32_t hero) const;
    void choose(uint32_t hero);
    void quickAdd();
    int pending() const;
    int experienceToCap() const;
    void sayFull() const;
    void showLesson();
    void lessonClick();

    E_PetFrameTab m_tab = PetTabList;
    uint16_t m_pet = 0;
    TabStrip m_tabs;
    D_ListBox *m_pets = nullptr, *m_habits = nullptr;
    D_Canvas *m_left = nullptr, *m_base = nullptr, *m_lesson = nullptr;
    Effects m_ready, m_upgrade, m_news;  // on a pet with enough cards, on its button, and for the last change

    InnerPop m_habitPop, m_upgradePop;
    const T_PetAddInfo* m_habit = nullptr;  // the habit that is explained
    PagedText m_skillText;
    HeroList m_heroes;
    uint32_t m_shownHero = 0;

    D_ListBox *m_desk = nullptr, *m_bookTable = nullptr, *m_teachers = nullptr, *m_shelf = nullptr;
    E_PetDevourType m_from = PetLearnsFromHeroes;
    std::array<uint32_t, 5> m_chosen{};
    BookFeeder m_books;
    RunningBar m_shown{PetSkillBar};
};

int PetSkillLevels();
// The highest skill level that a pet can reach at its level.
int _getPetMaxSkillLvl(const Hero& pet);
