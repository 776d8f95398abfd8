// What the screens of hero fates share.
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;

// The effect of each valley's house on the map of all valleys, by valley; 0: none.
constexpr int ValleyEffects[] = {0, 178, 177, 0, 183, 195, 203, 211, 213, 214, 217, 225, 226, 229};

// Layouts name a control with its valley's or family's number: returns 12 for "Area12". 0: there is none.
int numberIn(const std::string& controlName);

// Shows a family in a list: the hero who represents it, grey until the player has had one of the family, and
// the level of its fate in the label with this name.
void showFateFamily(D_Canvas* cell, uint16_t mark, const char* levelLabel);
