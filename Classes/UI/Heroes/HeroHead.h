// Draws a hero in a list or a slot: his portrait, level, talent with its level in "SkillLvl", and stars.
// Parts that the layout doesn't have are left out.
//
//     <Canvas Name="HeroCanvs" … W="146" H="150" Style="base/hero_cell.xml"/>
//     showHeroHead(row->Find<D_Canvas>("HeroCanvs"), *hero);
#pragma once

#include <string>

class D_Canvas;
class Hero;
struct T_HeroInfo;

// The names that the parts of a hero's cell have in a layout.
struct HeroHeadNames {
    const char* icon = "IconImg";
    const char* background = "HeadBkImg";
    const char* level = "LvlLabel";
    const char* talent = "CareerImg";
    const char* talentBack = "talentIconBg";
    const char* name = "NameLabel";
    const char* stars = "";  // the canvas with the stars; empty: the cell itself
};

void showHeroHead(D_Canvas* cell, const Hero& hero, const HeroHeadNames& names = {});
// Draws a hero whom the player may not have: portrait, colours and name. Null: an empty cell.
void showHeroKind(D_Canvas* cell, const T_HeroInfo* kind, bool gray, const HeroHeadNames& names = {});
// Empties a slot: only "BkImg" and "NumLabel" stay visible, and it takes no taps.
void showNoHero(D_Canvas* cell);
