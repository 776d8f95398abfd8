// Installs the screens of hero fates, and has what they share.
#pragma once

#include <cstdint>

class D_Canvas;

// Shows a family in a list: its best hero, grey until the player has had one of the family, and the level of
// its fate.
void showFateFamily(D_Canvas* cell, uint16_t mark, const char* levelLabel);
