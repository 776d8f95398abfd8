// Describes a screen as a text, so that two versions of the game can be compared: tools/screens --since.
#pragma once

#include <string>

namespace engine {
class Node;
}

// Returns a line for each visible control: its position in its parent, its size, its text and its picture.
std::string describe(const engine::Node& root);
