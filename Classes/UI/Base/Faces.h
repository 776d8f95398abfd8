// Pictures that tell who somebody is.
#pragma once

#include <cstdint>
#include <string>

// Whoever has none of his own wears a hero's, and always the same one.
std::string borrowedFace(int64_t userId);
// Empty for a hero who isn't awakened.
std::string GetHeroAwakeResources(int stage);
