// Pictures that tell who somebody is.
#pragma once

#include <cstdint>
#include <string>

struct T_HeroInfo;

// Whoever has none of his own wears a hero's, and always the same one.
std::string defaultFace(int64_t userId);
// Empty for a hero who isn't awakened.
std::string GetHeroAwakeResources(int stage);
// A picture that there is for common and for precious pets: a pattern with their number.
std::string petPicture(const char* pattern, const T_HeroInfo& pet);
