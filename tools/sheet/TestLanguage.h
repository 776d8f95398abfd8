// Texts as another language might have them, before anybody has translated a word: longer ones, in other
// letters, in the other direction. So new screens are tried with what translators will write.
#pragma once

#include <string>

// Writes the texts of a language, 1, 3, 4 or 15, into a folder that the game searches first.
bool writeTestLanguage(int language, const std::string& folder);
