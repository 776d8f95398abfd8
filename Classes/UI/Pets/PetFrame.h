// The window of pets: a list, what pets do together (PetFrameHabits.cpp), one pet and its hero
// (PetFrameInfo.cpp), and its lessons (PetLessons.h).
#pragma once

#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/HeroPicker.h"
#include "Classes/UI/Pets/PetLessons.h"

class D_ListBox;
class Hero;
struct T_HeroInfo;
struct T_PetAddInfo;
struct T_PetInfo;

// The pages: two about all pets, two about one pet, and its lessons.
enum E_PetFrameTab {
    PetTabList = 1,
    PetTabHabits = 2,
    PetTabInfo = 3,
    PetTabPossession = 4,  // where the player chooses the hero whom the pet follows
    PetTabLessons = 5
};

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
    // Updates the open page.
    void Refresh() override;
    // Starts the lesson. Called when the player has agreed to it.
    void DoPetSkillUpGrade() { m_lessons.teach(); }
    // Lets the pet follow the hero, or no longer.
    void _doPossessionHero(uint32_t hero);
    void LoadFrame() override { m_lessons.update(); }  // called again and again while the window is shown

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    Hero* pet() const;               // the pet that is shown; null if the player doesn't have it
    const T_HeroInfo* kind() const;  // its row, also if the player doesn't have it
    bool isAboutOnePet() const { return m_tab == PetTabInfo || m_tab == PetTabPossession; }
    void showTab();
    void back();
    void turn(int step);                   // shows the next pet of the list for 1, the previous one for -1
    std::vector<uint16_t> listed() const;  // ids of the pets in the list, in its order

    void _updateMain();  // shows the list of pets

    // --- What pets do together
    void initHabits();
    void _updateAdd();
    // `level`: the level that the habit has reached; 0: none.
    void explainHabit(const T_PetAddInfo& habit, int level, const D_Control* icon);

    // --- One pet
    void initInfo();
    void _updateInfo();
    void showLeftPane();   // shows the pet's picture, level and cards, and its hero
    void showStrength();   // shows the pet's attack and speed
    void showSkill();      // shows the pet's skill, and the button to the lessons
    void practiceClick();  // opens the lessons, or says why the pet can't learn
    void markHeroes();
    void askUpgrade();
    void upgrade();

    static constexpr int CardsReady = 127;  // the effect for `m_ready`

    E_PetFrameTab m_tab = PetTabList;
    uint16_t m_pet = 0;  // id of the pet that is shown
    TabStrip m_tabs;
    D_ListBox *m_pets = nullptr, *m_habits = nullptr;
    D_Canvas *m_left = nullptr, *m_base = nullptr;  // the left and the right half of `PetTabInfo`
    Effects m_ready,                                // on pets that have enough cards for their next level
        m_upgrade,                                  // on the button that upgrades the pet
        m_news;                                     // for the last change: the pet's new shape or new hero

    InnerPop m_habitPop, m_upgradePop;
    const T_PetAddInfo* m_habit = nullptr;  // the habit that is explained
    PagedText m_skillText;
    HeroList m_heroes;
    uint32_t m_shownHero = 0;  // the pet's hero when the page was last updated; 0: none

    PetLessons m_lessons;
};
