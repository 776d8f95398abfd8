// The order of heroes, in all lists and wherever the best of them are taken.
#pragma once

class Hero;
struct T_HeroInfo;

// The strongest first: by peak level, awakening, quality and level; who never fights stands behind.
bool SortHero(const Hero* a, const Hero* b);
// Awakened and precious kinds first, fighters after those who never fight.
bool SortHeroInfo(const T_HeroInfo* a, const T_HeroInfo* b);
