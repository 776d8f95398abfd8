// How a fight looks at its first moment: whom it is about can be seen.
#pragma once

#include <string>
#include <vector>

// Which heroes stand outside of the window, or under something that lies over the map; also the lamp.
std::vector<std::string> hiddenFighters();
