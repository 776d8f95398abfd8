// The player's heroes.
#pragma once

#include <cstdint>

void InstallHeroes();
// Who stands where on the base.
void InstallHeroSites();
// What heroes gain from their skins and guardians.
void InstallHeroBonuses();
// How they grow: experience, stars, talents.
void InstallHeroGrowth();
// Who strengthens the towers.
void InstallHeroTowers();
// How new ones come.
void InstallHeroRecruits();

// The kind itself, or the one who stands in for heroes that this edition doesn't know.
uint16_t knownHero(uint32_t kind);
