// The player's heroes.
#pragma once

void InstallHeroes();
// Who stands where on the base.
void InstallHeroSites();
// What heroes gain from their skins and guardians.
void InstallHeroBonuses();
