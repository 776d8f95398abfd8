// The screens of fates, and what they share.
#pragma once

#include <cstdint>

class D_Canvas;

// A family in a list: who stands for it, grey until the player has met him, and how far its fate has come.
void showFateFamily(D_Canvas* cell, uint16_t mark, const char* levelLabel);
