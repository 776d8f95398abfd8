// The hero screen's page of lessons: up to five heroes are used up to teach another hero his skill.
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroTeachers.h"

class D_Canvas;
class D_ListBox;
class Effects;
class FormBase;
class Hero;

class HeroDevourPage {
public:
    // `books` opens the lessons with books, which have a screen of their own.
    void attach(FormBase* frame, Effects* effects, std::function<void()> books);
    void show(uint32_t pupil);
    void hide();
    // Updates the page. Chosen teachers whom the player doesn't have any more are dropped.
    void refresh();
    // Called in each frame: lets the bar run up to what the pupil has learned.
    void update();

    void choose(uint32_t id);  // chooses a teacher, or removes him
    void DevourHeros();        // gives the lesson without a question, even if a teacher is precious

private:
    // Chooses or removes a teacher, without updating the page. Returns false if he can't be chosen.
    bool toggle(uint32_t id);
    const Hero* pupil() const;
    // Updates the page. With `initial`, the bar shows the hero's skill at once; after lessons it runs up to
    // it.
    void _devour_setCurHeroInfo(bool initial);
    void showTeachers(const Hero& pupil);
    void showSkill(const Hero& pupil);
    int pendingSkillExp() const;  // skill experience that the chosen teachers will add
    void showChosen();            // updates the chosen teachers, what they add, and the buttons
    void showGain(const Hero& pupil);
    void release(uint32_t id);  // removes a chosen teacher
    void quickAdd();            // chooses teachers whom the player won't miss
    void teach();               // calls `DevourHeros`, but first asks the player if a teacher is precious

    FormBase* m_frame = nullptr;
    Effects* m_effects = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox *m_desk = nullptr, *m_teachers = nullptr;  // `m_desk`: slots for the chosen teachers
    uint32_t m_pupil = 0;
    ChosenTeachers m_chosen;
    RunningBar m_shown{HeroSkillBar};  // the bar with the pupil's skill
};
