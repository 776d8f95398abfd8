// The guide to the Folk paths (camp dungeon), which lends the player some heroes for the battle at their
// entrance.
#pragma once

void addCampGuide();
