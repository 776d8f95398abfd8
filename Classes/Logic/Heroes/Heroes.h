// The player's heroes.
#pragma once

#include <cstdint>
#include <span>
#include <string>

class Hero;
class PlayerBase;
struct MSG_RESP_EXTENDHEROINFOEX;

constexpr int HeroRecovers = 2000;  // ids of reminders outside the game: this plus the hero's id

constexpr uint32_t VersesNeedPower = 10'000;  // the battle power from which players can write verses

// Bonuses from skins and guardians.
void InstallHeroBonuses();
// Experience, stars and talents.
void InstallHeroGrowth();
// Heroes in towers.
void InstallHeroTowers();
// Recruitment.
void InstallHeroRecruits();

// Returns `kind`, or a substitute if this edition doesn't have the hero.
uint16_t knownHero(uint32_t kind);
// Whether a hero is trained or rare. Lessons and festivals ask the player before they use up such a hero.
bool isPrecious(const Hero& hero);
// The names of the precious heroes among these; empty if there are none.
std::string preciousAmong(std::span<const uint32_t> heroes);
// Sets the league state, line-ups and inscriptions of the owner's heroes.
void fillHeroExtras(PlayerBase& owner, const MSG_RESP_EXTENDHEROINFOEX& message);
// Whether the player has woken any guardian.
bool isProtectorActive();
