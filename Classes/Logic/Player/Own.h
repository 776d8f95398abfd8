// What nearly everybody asks of the one who plays. Who needs no more than this isn't compiled again whenever
// Player.h changes.
#pragma once

#include <cstdint>
#include <map>
#include <string>

class Hero;

int64_t ownId();
const std::string& ownName();
uint32_t ownBattlePower();
int32_t ownCredit();
Hero* ownHero(uint32_t id);  // null for one that he doesn't have
const std::map<uint32_t, Hero*>& ownHeroes();
