// Heroes who are used up: for the lessons that they give, or for what is made with their help.
#pragma once

#include <vector>

class Hero;

// Nobody who is needed anywhere, or who has something of his own.
bool canBeUsedUp(const Hero& hero);
// Training partners first, then the weakest. Not the pupil himself, who may be null.
std::vector<const Hero*> teachersOf(const Hero* pupil);
