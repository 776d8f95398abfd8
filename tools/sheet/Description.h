// Describes a screen as a text, so that two versions of the game can be compared: tools/screens --since.
#pragma once

#include <string>

namespace engine {
class Node;
}

// Returns a line for each visible control: its position in its parent, its size, its text, its picture and
// background, and whether it takes touches.
std::string describe(const engine::Node& root);
