// What a label draws: its text, with numbers as the player's language writes them.
#pragma once

#include <string>

class D_Label;

std::string drawnText(const D_Label& label);
