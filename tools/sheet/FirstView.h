// Checks that the heroes of a battle can be seen when it begins.
#pragma once

#include <string>
#include <vector>

// Returns a line for each hero who is outside of the window or under a control that covers the map. Also for
// the Great Lamp and the guild's hall.
std::vector<std::string> hiddenFighters();
