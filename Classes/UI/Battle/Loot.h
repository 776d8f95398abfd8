// What was won, for reports of battles: a picture, the amount, and a note below it.
#pragma once

#include <string>

class D_Canvas;

// Shows a note in the label with the name `label`, below the amount. An empty note is hidden.
void showNote(D_Canvas* cell, const char* label, const std::string& note);
// Shows how much more the player would have won with larger stores.
void showNoRoom(D_Canvas* cell, int leftBehind);
// Shows the amount, and below it how much more the player would have won with larger stores. If both are 0,
// the cell is hidden.
void showLoot(D_Canvas* cell, int amount, int leftBehind);
