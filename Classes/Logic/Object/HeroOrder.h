// The order of heroes in lists, also for choosing the strongest ones.
#pragma once

class Hero;
struct T_HeroInfo;

// Sorts the strongest first: by peak level, awakening, quality and level. Of equal heroes, those who can
// fight come first.
bool SortHero(const Hero* a, const Hero* b);
// Sorts kinds by awakening and quality, the highest first. Of equal kinds, those who can't fight come first.
bool SortHeroInfo(const T_HeroInfo* a, const T_HeroInfo* b);
