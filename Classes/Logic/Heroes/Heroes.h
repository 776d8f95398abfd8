// Shared by the files about the player's heroes, and by other features. The functions without another file's
// name are in Roster.cpp.
#pragma once

#include <cstdint>
#include <span>
#include <string>

class Hero;
class PlayerBase;
struct MSG_RESP_EXTENDHEROINFOEX;

constexpr int HeroRecovers = 2000;  // ids of reminders outside the game: this plus the hero's id

// The battle power from which players can write verses, and the stars that a hero needs for one.
constexpr uint32_t VersesNeedPower = 10'000;
constexpr int VersesNeedStars = 4;

// Parts of `InstallHeroes`, which is in Roster.cpp, too.
void InstallHeroBonuses();   // HeroBonuses.cpp: bonuses from skins and guardians
void InstallHeroGrowth();    // HeroGrowth.cpp: experience, stars and talents
void InstallHeroTowers();    // HeroTowers.cpp: heroes in towers
void InstallHeroRecruits();  // HeroRecruits.cpp

// Returns `kind`, or `SomebodyElse` if this edition doesn't have the hero.
uint16_t knownHero(uint32_t kind);
// Whether a hero is trained or rare. Lessons and festivals ask the player before they use up such a hero.
bool isPrecious(const Hero& hero);
// The names of the precious heroes among these; empty if there are none.
std::string preciousAmong(std::span<const uint32_t> heroes);
// Sets the league state, line-ups and inscriptions of the owner's heroes.
void fillHeroExtras(PlayerBase& owner, const MSG_RESP_EXTENDHEROINFOEX& message);
// Whether the player has woken any guardian (HeroBonuses.cpp).
bool isProtectorActive();
