// The player's heroes.
#pragma once

#include <cstdint>
#include <span>
#include <string>

class Hero;
class PlayerBase;
struct MSG_RESP_EXTENDHEROINFOEX;

constexpr int HeroRecovers = 2000;  // reminders outside the game: and his id

// What heroes gain from their skins and guardians.
void InstallHeroBonuses();
// How they grow: experience, stars, talents.
void InstallHeroGrowth();
// Who strengthens the towers.
void InstallHeroTowers();
// How new ones come.
void InstallHeroRecruits();

// The kind itself, or the one who stands in for heroes that this edition doesn't know.
uint16_t knownHero(uint32_t kind);
// The player is asked before he gives this one away.
bool isPrecious(const Hero& hero);
// The names of those among them; empty when nobody will be missed.
std::string preciousAmong(std::span<const uint32_t> heroes);
// League, line-ups and inscriptions of the heroes whom the owner has.
void fillHeroExtras(PlayerBase& owner, const MSG_RESP_EXTENDHEROINFOEX& message);
// Whether the own player has woken any of the three guardians.
bool isProtectorActive();
