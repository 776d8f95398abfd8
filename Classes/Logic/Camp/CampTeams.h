// Whom the player takes down to the guardians: one of three groups for their steps, and one for the boss.
// This device remembers them.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace CampTeams {

// Who is still there, of the chosen group.
std::vector<int32_t> chosen();
std::vector<int32_t> forBoss();

// The folk whose guardian one of the three groups brings along; 0 for none.
int guardian(int team);

// In the guide's own floor others may come along.
extern std::function<std::vector<int32_t>()> guests;

void setOut(int floor);
void setOutToBoss();
// The boss waits: they stand ready.
void gatherForBoss();

}  // namespace CampTeams
