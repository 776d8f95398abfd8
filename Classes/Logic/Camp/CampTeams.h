// Whom the player takes down to the guardians: one of three groups for their steps, and one for the boss.
// This device remembers them.
#pragma once

#include <cstdint>
#include <vector>

class Hero;

namespace CampTeams {

// Who is still there, of the chosen group.
std::vector<int32_t> chosen();

constexpr size_t MostForBoss = 6;
// Nobody while he can't be fought.
std::vector<int32_t> forBoss();
// Only the folk that is strong against him.
bool mayFaceBoss(const Hero& hero);

// The folk whose guardian one of the three groups brings along; 0 for none.
int guardianRace(int team);

// On the first floor, 0, those go whom a guide has lent to the player.
void setOut(int floor);
void setOutToBoss();
// The boss waits: they stand ready.
void gatherForBoss();

}  // namespace CampTeams
