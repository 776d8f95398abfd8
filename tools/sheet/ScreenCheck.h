// Finds the faults of a screen that a program can see: texts that don't fit, buttons that are too small, and
// pictures that are missing or distorted.
#pragma once

#include <string>
#include <vector>

class D_Canvas;
class D_Control;

// Records the server's messages. Names and texts of players are in them, which aren't translated.
void hearPeople();

// Stores the current language. After the player has chosen another one, no text of it may be left on any
// screen.
void rememberTexts();

// The path of a control in its layout.
std::string pathOf(const D_Control* control);

// Returns one line for each fault of what is shown now.
std::vector<std::string> faultsOf(D_Canvas* root);
