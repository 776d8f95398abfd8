// The input of a player's or guild's name.
#pragma once

#include <string>

class D_EditBox;

// Limits what can be typed to `letters` letters that the game can draw, and to what fits into the servers'
// records.
void limitName(D_EditBox* box, int letters);
bool isName(const std::string& typed);  // whether it has more than spaces
// The text "Up to n letters". In languages whose letters need more bytes, n may be less than `letters`.
std::string nameHint(int letters);
