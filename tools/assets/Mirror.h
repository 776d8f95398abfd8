// Layouts for a language that is read from right to left, and for the way back.
#pragma once

#include <string>

// What keeps a distance from one side keeps it from the other, and arrows point the other way. Elements with
// Mirror="0" stay as they are; those with Mirror="inside" stay on their side, and what is in them turns;
// of those with Mirror="picture" the picture is seen from behind, too.
// Two labels that meet, the first ending where the second begins, are one number: they move, and keep their order.
std::string mirrored(const std::string& layout);

// The layout as it was, for screens that have been mirrored: with the arrows told to turn back.
std::string turnedBack(const std::string& layout);
