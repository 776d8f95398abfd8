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

// The bar with a pet's skill experience: see HeroBars.h. `pet`: its id.
HeroBar PetSkillBar(uint16_t pet, int level, int64_t exp);
int PetSkillLevels();  // the highest skill level of all pets
// The highest skill level that a pet can reach at its own level.
int _getPetMaxSkillLvl(const Hero& pet);
// Whether lessons can improve the pet's skill now.
bool canPetLearn(const Hero& pet);
// Says which level the pet needs to learn more. At the highest skill level, says the text `atTop`.
void sayWhyPetCantLearn(const Hero& pet, uint32_t atTop);

class PetLessons {
public:
    void attach(FormBase* frame);  // once, in `_initUI`
    void show(uint16_t pet);       // the player must have this pet
    void hide();
    void stop() { m_shown.runs = false; }  // stops the bar that `update` moves
    // Shows what the pet has learned, and which heroes and books are left.
    void refresh();
    // Called in each frame: lets the bar run up to what the pet has learned.
    void update();
    // Gives the lesson. If heroes or books are precious, or teach too much, the player was asked before.
    void teach();

private:
    enum Source { FromHeroes, FromBooks };
    const Hero* pet() const;  // null if the player no longer has it
    void chooseSource(Source source);
    void showSources();  // the heroes and books that the pet can learn from
    void choose(uint32_t hero);
    void quickAdd();              // chooses heroes whom the player won't miss
    int pending() const;          // experience from the chosen heroes or books
    int experienceToCap() const;  // until the highest skill level that the pet can reach at its own level
    void sayFull() const;
    void showLesson();  // shows what is chosen, and what the pet would learn from it
    // `showDesk` returns how many teachers are chosen, `greyChosenTeachers` how many aren't.
    size_t showDesk();
    size_t greyChosenTeachers();
    void showSkill(const Hero& pet);
    void showExperience(const Hero& pet);
    // Starts the lesson, but asks first if heroes or books are precious, or teach too much.
    void askAndTeach();

    FormBase* m_frame = nullptr;
    D_Canvas *m_page = nullptr, *m_lesson = nullptr;
    D_ListBox *m_teachers = nullptr, *m_shelf = nullptr;  // heroes and books that can be chosen
    D_ListBox *m_desk = nullptr, *m_bookTable = nullptr;  // the chosen heroes and books
    uint16_t m_pet = 0;
    Source m_source = FromHeroes;
    ChosenTeachers m_chosen;
    BookFeeder m_books;
    RunningBar m_shown{PetSkillBar};
};
