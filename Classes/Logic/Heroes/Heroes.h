// The player's heroes.
#pragma once

void InstallHeroes();
// What heroes gain from their skins and guardians.
void InstallHeroBonuses();
