// The player's heroes.
#pragma once

void InstallHeroes();
