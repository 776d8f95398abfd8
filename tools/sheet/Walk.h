// Goes from the town into each of the game's modes and back, as a player does. It does so twice: caches may
// grow in the first round, but if the second one takes more memory again, that is a leak.
#pragma once

#include <string>

// Writes pictures of all modes, and the log, into the folder. Returns the number of faults.
// With `evening`, it goes only to modes that open in the evening.
int walkThroughModes(const std::string& folder, const std::string& only, bool evening);
// Checks how each battle begins: all its heroes have to be visible, and not covered by controls.
int lookAtFirstViews(const std::string& folder, const std::string& only);
