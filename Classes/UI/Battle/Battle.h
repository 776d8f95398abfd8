// The screens of battles on bases: the one over the battle, and its result.
#pragma once

void InstallBattleScreens();
