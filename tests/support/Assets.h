// The folder with the game's files in their shipped form, as this build made them.
#pragma once

#include <string>
#include <vector>

std::string shippedAssets();

// For tests of scenes with texts: lets the engine find the shipped fonts. Each of these tests needs it, since
// a program loads its fonts only once, for the test that runs first.
struct ShippedFonts {
    ShippedFonts();
    ~ShippedFonts();
    const std::vector<std::string> before;
};
