// The player's heroes for the camp dungeon (Folk paths on the screen): three groups for its floors, of which
// the player has selected one, and one group for its boss. They are saved on this device.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class Hero;

namespace CampTeams {

// --- For the floors
constexpr int Groups = 3;
constexpr size_t MostInGroup = 10;  // heroes
// Ids of the heroes of the selected group, without those whom the player no longer has.
std::vector<int32_t> chosen();
// The race whose guardian joins a group; 0: none. `group` counts from 0.
int guardianRace(int group);

// --- For the boss
constexpr size_t MostForBoss = 6;  // heroes
// Ids of the heroes who attack the boss. Empty unless his season is `Open`.
std::vector<int32_t> forBoss();
// Only heroes of the race that is strong against the boss may attack him.
bool mayFaceBoss(const Hero& hero);

// --- Battles
// Starts the battle on a floor with the selected group, unless it is empty. At the entrance, heroes whom a
// guide has lent to the player fight instead, if there are any.
void setOut(int floor);
// Starts the battle against the boss, unless no hero can attack him.
void setOutToBoss();
// Makes the boss group the player's army for the battle that begins.
void gatherForBoss();

}  // namespace CampTeams
