// Where tests find the game's files in their shipped form, as this build made them.
#pragma once

#include <string>
#include <vector>

// Returns the path of the folder with the shipped files. It ends with a slash.
std::string shippedAssets();

// For tests of scenes with texts: lets the engine find the shipped fonts. Each of these tests needs it, since
// a program loads its fonts only once, for the test that runs first.
class ShippedFonts {
public:
    ShippedFonts();
    ~ShippedFonts();

private:
    const std::vector<std::string> m_pathsBefore;  // the engine's search paths, restored at the end
};
