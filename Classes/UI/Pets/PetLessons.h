// The page of a pet's lessons: up to five heroes are used up to teach it, or up to five kinds of books.
#pragma once

#include <cstdint>

#include "Classes/UI/Heroes/BookFeeder.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroTeachers.h"

class D_Canvas;
class D_ListBox;
class FormBase;
class Hero;

// The bar with a pet's skill experience.
HeroBar PetSkillBar(uint16_t pet, int level, int64_t exp);
int PetSkillLevels();
// The highest skill level that a pet can reach at its level.
int _getPetMaxSkillLvl(const Hero& pet);

class PetLessons {
public:
    void attach(FormBase* frame);
    void show(uint16_t pet);
    void hide();
    void stop() { m_shown.runs = false; }  // stops the bar that `update` moves
    // Shows what the pet has learned, and which heroes and books are left.
    void refresh();
    // Called in each frame: lets the bar run up to what the pet has learned.
    void update();
    // Gives the lesson. If heroes or books are precious, or teach too much, the player was asked before.
    void teach();

private:
    const Hero* pet() const;  // null if the player no longer has it
    void chooseSource(bool books);
    void showTeachers();
    void choose(uint32_t hero);
    void quickAdd();
    int pending() const;          // experience from the chosen heroes or books
    int experienceToCap() const;  // until the highest skill level that the pet can reach at its own level
    void sayFull() const;
    void showLesson();
    // `showDesk` returns how many teachers are chosen, `greyChosenTeachers` how many aren't.
    size_t showDesk();
    size_t greyChosenTeachers();
    void showSkill(const Hero& pet);
    void showExperience(const Hero& pet);
    void askAndTeach();

    FormBase* m_frame = nullptr;
    D_Canvas *m_page = nullptr, *m_lesson = nullptr;
    D_ListBox *m_desk = nullptr, *m_bookTable = nullptr, *m_teachers = nullptr, *m_shelf = nullptr;
    uint16_t m_pet = 0;
    bool m_fromBooks = false;
    ChosenTeachers m_chosen;
    BookFeeder m_books;
    RunningBar m_shown{PetSkillBar};
};
