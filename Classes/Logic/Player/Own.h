// The player's values that many files need. Including this file instead of Player.h, which changes often,
// saves compile time. Player.cpp implements these functions.
#pragma once

#include <cstdint>
#include <map>
#include <string>

class Hero;

int64_t ownId();
const std::string& ownName();
uint32_t ownBattlePower();
int32_t ownCredit();         // sparks
Hero* ownHero(uint32_t id);  // null if the player doesn't have him
const std::map<uint32_t, Hero*>& ownHeroes();
