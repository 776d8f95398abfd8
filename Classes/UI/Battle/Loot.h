// What was won, as every report of a battle shows it: a picture, how much, and below it what there is to say.
#pragma once

#include <string>

class D_Canvas;

// Below the amount.
void showNote(D_Canvas* cell, const char* label, const std::string& note);
// What was there, too, and would have been his with larger stores.
void showNoRoom(D_Canvas* cell, int leftBehind);
// Both in a row, where the amount makes room for the note; hidden where there was nothing.
void showLoot(D_Canvas* cell, int amount, int leftBehind);
