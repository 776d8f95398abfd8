// What a screen says and shows as a text, so that two builds of the game can be compared: tools/screens --since.
#pragma once

#include <string>

namespace engine {
class Node;
}

// A line for each control that is seen: where in its parent it stands, how large it is, what it says.
std::string describe(const engine::Node& root);
