// Writes made-up translations: longer texts, in other letters, or from right to left. So new screens can be
// checked before they are translated.
#pragma once

#include <string>

// Writes the texts of a language, 1, 3, 4 or 15, into a folder that the game searches first.
bool writeTestLanguage(int language, const std::string& folder);
