// The folder with the game's files in their shipped form, as this build made them.
#pragma once

#include <string>
#include <vector>

std::string shippedAssets();

// For tests of scenes with texts. A program loads its fonts only once, so that each of these tests needs
// this: any of them may be the first.
struct ShippedFonts {
    ShippedFonts();
    ~ShippedFonts();
    const std::vector<std::string> before;
};
