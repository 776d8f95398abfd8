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

    // Chooses a teacher, or removes him; `DevourHeros` then gives the lesson.
    void choose(uint32_t id);
    void DevourHeros();

private:
    const Hero* pupil() const;
    void _devour_setCurHeroInfo(bool initial);
    int pendingSkillExp() const;
    void showChosen();
    void release(uint32_t id);
    void quickAdd();
    void teach();

    FormBase* m_frame = nullptr;
    Effects* m_effects = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox *m_desk = nullptr, *m_teachers = nullptr;
    uint32_t m_pupil = 0;
    ChosenTeachers m_chosen;
    RunningBar m_shown{HeroSkillBar};
};
