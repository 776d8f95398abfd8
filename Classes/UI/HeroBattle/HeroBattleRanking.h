// The third tab of `HeroBattleFrame`: the fastest defenders against a hero at a level. The player chooses
// both from lists, and can visit a defender.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/UI/Friends/PersonMenu.h"

class D_Canvas;
class D_ListBox;
class FormBase;
struct MSG_RESP_HERO_INVADE_RANK;

class HeroBattleRanking {
public:
    // `canvas`: the path of the tab's page in the layout.
    void attach(FormBase* frame, const std::string& canvas);
    void _initPage2();    // fills the lists of heroes and levels
    void requestRanks();  // requests the ranking for the chosen hero and level
    void RespHeroBattleRank(const MSG_RESP_HERO_INVADE_RANK& message);
    void hideMenu() { m_menu.hide(); }

private:
    void choose(uint16_t hero, int level);
    void showHeroes();
    void showLevels();

    FormBase* m_frame = nullptr;
    D_Canvas* m_canvas = nullptr;
    D_ListBox *m_heroes = nullptr, *m_levels = nullptr, *m_ranks = nullptr;
    PersonMenu m_menu;
    uint16_t m_hero = 0;  // the chosen hero; 0: none yet
    int m_level = 1;      // the chosen level, of all levels in the table
};
