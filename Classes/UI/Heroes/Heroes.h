// The screens of the player's heroes.
#pragma once

void InstallHeroScreens();
