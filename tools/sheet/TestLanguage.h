// Writes made-up translations: longer texts, in other letters, or from right to left. So new screens can be
// checked before they are translated.
#pragma once

#include <string>

// Writes made-up texts for a language, by its number in font/lang.xml, into a folder that the game searches
// first.
bool writeTestLanguage(int language, const std::string& folder);
