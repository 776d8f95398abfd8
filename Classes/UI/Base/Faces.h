// File names of the pictures of players, heroes and pets.
#pragma once

#include <cstdint>
#include <string>

struct T_HeroInfo;

// The picture of a player who has none: that of a hero, chosen by the player's id.
std::string defaultFace(int64_t userId);
// The sign for a stage of awakening, `T_HeroInfo::Awake`; empty for a hero who isn't awakened.
std::string GetHeroAwakeResources(int stage);
// Fills a pattern for a file name, such as "hero_bg_%d.png": 1 for common pets, 2 for precious ones.
std::string petPicture(const char* pattern, const T_HeroInfo& pet);
