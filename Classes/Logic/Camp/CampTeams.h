// The player's heroes for the camp dungeon (Folk paths on the screen): three groups for its floors, of which
// the player has selected one, and one group for its boss. They are saved on this device.
#pragma once

#include <cstdint>
#include <vector>

class Hero;

namespace CampTeams {

constexpr int Groups = 3;  // groups of heroes for the floors
// The heroes of the selected group whom the player still has.
std::vector<int32_t> chosen();

constexpr size_t MostForBoss = 6;
// The heroes who attack the boss. Empty unless his season is `Open`.
std::vector<int32_t> forBoss();
// Only heroes of the race that is strong against the boss may attack him.
bool mayFaceBoss(const Hero& hero);

// The race whose guardian joins this group; 0 for none.
int guardianRace(int team);

// Starts the battle on a floor with the selected group, unless it is empty. On floor 0, heroes whom a guide
// has lent to the player fight instead, if there are any.
void setOut(int floor);
void setOutToBoss();
// Makes the boss group the player's army for the battle that begins.
void gatherForBoss();

}  // namespace CampTeams
