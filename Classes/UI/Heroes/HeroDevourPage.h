// The hero screen's page of lessons: up to five heroes give one all that they know of his skill, and are gone.
#pragma once

#include <array>
#include <cstdint>

#include "Classes/UI/Heroes/HeroBars.h"

class D_Canvas;
class D_ListBox;
class Effects;
class FormBase;
class Hero;

class HeroDevourPage {
public:
    // With books he learns elsewhere.
    void attach(FormBase* frame, Effects* effects, std::function<void()> books);
    void show(uint32_t pupil);
    void hide();
    // He has learned, or somebody has gone.
    void refresh();
    // Once a frame: the bar runs to what he has learned.
    void update();

    // Chooses a teacher, or no longer; and the chosen ones give their lessons.
    void choose(uint32_t id);
    void DevourHeros();

private:
    const Hero* pupil() const;
    void _devour_setCurHeroInfo(bool initial);
    int pendingSkillExp() const;
    void showChosen();
    bool isChosen(uint32_t id) const;
    void release(uint32_t id);
    void quickAdd();
    void teach();

    FormBase* m_frame = nullptr;
    Effects* m_effects = nullptr;
    D_Canvas* m_page = nullptr;
    D_ListBox *m_desk = nullptr, *m_teachers = nullptr;
    uint32_t m_pupil = 0;
    std::array<uint32_t, 5> m_chosen{};  // their ids, by their places on the desk
    RunningBar m_shown{HeroSkillBar};
};
