// The experience that heroes have gained in a battle, a sweep or a defence: a button whose picture shows
// whether a hero can be promoted now, and the list that it opens. A row of the list has four cells of
// base/hero_gain.xml.
//
//     m_gains.attach(this, {.button = "BtnHeroAddExp", .panel = "AddHeroExpDetail", …});   in _initUI
//     m_gains.set(experience by hero);
//     m_gains.show(experience of the whole battle);                  after `set`
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/UI/Base/Effects.h"

class BaseFrame;
class D_Canvas;
class D_ListBox;
class Hero;

class HeroGains {
public:
    // Paths of controls. `picture`: on the button. `panel`: opens with the list. `shade`: behind the panel; a
    // tap on it closes both.
    struct Controls {
        std::string button, picture, panel, list, shade;
    };
    void attach(BaseFrame* frame, Controls controls);
    // Sets the experience that heroes have gained, by hero id.
    void set(std::map<uint32_t, int32_t> gains) { m_gains = std::move(gains); }
    // Updates the button's picture. `experience`: that of the whole battle, for all heroes together; `bonus`:
    // what pets add to it, in percent. Heroes who can't gain more are listed with at least an equal share.
    void show(int experience, int bonus = 0);
    // Places the button and `exits`, other buttons of the report, side by side. Leaves out hidden ones.
    void arrangeExits(const std::vector<const char*>& exits);
    void close();  // closes the panel

private:
    void open();
    void fill(const Hero& hero, D_Canvas& cell);
    std::vector<const Hero*> learners() const;  // the heroes in `m_gains` whom the player still has

    BaseFrame* m_frame = nullptr;
    Controls m_controls;
    D_ListBox* m_list = nullptr;
    std::map<uint32_t, int32_t> m_gains;  // by hero id
    int m_share = 0;                      // the experience of each hero, if all had gained the same
    Effects m_glow;
};
