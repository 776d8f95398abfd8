// From the town into each of the game's modes and back, as a player goes: twice, since what the first round
// leaves in memory may stay, and what the second one adds is lost.
#pragma once

#include <string>

// Pictures of all modes, and the log, lie in the folder afterwards. Some are open in the evening only. The
// number of faults.
int walkThroughModes(const std::string& folder, const std::string& only, bool evening);
