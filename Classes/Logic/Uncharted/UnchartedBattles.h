// Battles in the uncharted lands: against monsters with the line-up in use, and against the boss with one of
// three groups of heroes.
#pragma once

#include <vector>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace UnchartedBattles {

void AttackUnchartedMonster(int cell);
void AttackUnchartedBoss(int cell);  // with the chosen group of heroes

// --- Groups of heroes, counted from 0. The device saves them, but not which group is chosen
constexpr int Groups = 3;
std::vector<HeroIds> heroGroups();  // always has `Groups` entries; heroes who can't fight are left out
void saveGroups(const std::vector<HeroIds>& groups);
int chosenGroup();
void chooseGroup(int group);
// The heroes of the chosen group.
inline HeroIds GetBattleHeros() { return heroGroups()[size_t(chosenGroup())]; }

// --- Results
// `ended`: the server has sent the result of a battle that the player hasn't left. `bought`: he has paid for
// the victory, and lightning strikes the monsters before the report.
inline Signal<const MSG_RESP_UNCHARTED_BATTLE_RESULT&> ended, bought;

}  // namespace UnchartedBattles

void InstallUnchartedBattles();
