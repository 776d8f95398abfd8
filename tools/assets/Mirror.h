// Mirrors layouts for languages that are read from right to left, and prepares them for the way back.
#pragma once

#include <string>

// An element with a distance from one side gets the same distance from the other, and arrows point the other
// way. Elements with Mirror="0" stay as they are. Those with Mirror="inside" stay on their side, but their
// content is mirrored. With Mirror="picture" the picture itself is mirrored, too. Two labels that touch each
// other are one number, such as "3/5", if the first is aligned right and the second left: they move together,
// and keep their order.
std::string mirrored(const std::string& layout);

// Returns the layout as it was, for screens that have been mirrored before: its arrows turn back.
std::string turnedBack(const std::string& layout);
