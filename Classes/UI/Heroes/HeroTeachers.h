// Heroes who can be used up: as teachers, or to make something else.
#pragma once

#include <vector>

class Hero;

// False for heroes who have a post, a line-up or something of their own.
bool canBeUsedUp(const Hero& hero);
// The player's heroes who can teach: those who never fight first, then the weakest. Without the pupil, who
// may be null.
std::vector<const Hero*> teachersOf(const Hero* pupil);
