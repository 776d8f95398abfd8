// Where a player or a club gets its name: he can only type what the servers keep of it, and is promised no more.
#pragma once

#include <string>

class D_EditBox;

void limitName(D_EditBox* box, int letters);
bool isName(const std::string& typed);  // that somebody can see
// "Up to so many letters", of his language.
std::string nameHint(int letters);
