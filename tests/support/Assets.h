// The game's files in their shipped form, as this build made them.
#pragma once

#include <string>
#include <vector>

std::string shippedAssets();

// For scenes with texts. Fonts are read once in the life of a program, so each of these needs them.
struct ShippedFonts {
    ShippedFonts();
    ~ShippedFonts();
    const std::vector<std::string> before;
};
