// Remembers the paths of files. Screens look for the same pictures and fonts again and again, hundreds at
// once.
#pragma once

#include <string>

namespace engine {

// Like fullPath, but searches the disk only once for each name, until the search paths change or
// `forgetPaths` is called. Absolute names are always searched anew, since the game may write such files any
// time.
std::string knownPath(const std::string& name);
// Call this when files may have been added or removed.
void forgetPaths();

}  // namespace engine
