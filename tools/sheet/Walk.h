// From the town into each of the game's modes and back, as a player goes: twice, since what the first round
// leaves in memory may stay, and what the second one adds is lost.
#pragma once

#include <string>

// Pictures of all modes, and the log, lie in the folder afterwards. The number of faults.
int walkThroughModes(const std::string& folder, const std::string& only, bool evening);  // what is open then
// How each fight begins: those whom it is about are in sight, and nothing lies over them.
int lookAtFirstViews(const std::string& folder, const std::string& only);
