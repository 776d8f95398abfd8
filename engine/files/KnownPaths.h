// Where the game's own files lie. Screens ask for the same pictures and fonts again and again, hundreds at once.
#pragma once

#include <string>

namespace engine {

// As fullPath, but the disk is asked once for each name along the search paths, until these change or the paths are
// forgotten. Absolute names, which the game may write any time, are looked for anew.
std::string knownPath(const std::string& name);
// After an update.
void forgetPaths();

}  // namespace engine
