// One hero in a list or a slot: his face on the colours of his folk, his level, his talent and his stars.
// What a layout leaves out isn't shown.
//
//     <Canvas Name="HeroCanvs" … W="146" H="150" Style="base/hero_cell.xml"/>
//     showHeroHead(row->Find<D_Canvas>("HeroCanvs"), *hero);
#pragma once

#include <string>

class D_Canvas;
class Hero;
struct T_HeroInfo;

// What a layout calls the parts.
struct HeroHeadNames {
    const char* icon = "IconImg";
    const char* background = "HeadBkImg";
    const char* level = "LvlLabel";
    const char* talent = "CareerImg";
    const char* talentBack = "talentIconBg";
    const char* name = "NameLabel";
    const char* stars = "";  // the canvas that holds them; else the cell itself
};

void showHeroHead(D_Canvas* cell, const Hero& hero, const HeroHeadNames& names = {});
// Of somebody whom the player may not have: face, colours and name. Null shows nobody.
void showHeroKind(D_Canvas* cell, const T_HeroInfo* kind, bool gray, const HeroHeadNames& names = {});
// Nobody there: only "BkImg" remains.
void showNoHero(D_Canvas* cell);
