// Checks that the heroes of a battle can be seen when it begins.
#pragma once

#include <string>
#include <vector>

// Checks the heroes, the Great Lamp and the guild's hall. Returns a line for each that is outside of the
// window or under a control that covers the map. If the player defends, his own heroes aren't checked.
std::vector<std::string> hiddenFighters();
