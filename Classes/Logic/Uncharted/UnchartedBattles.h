// Battles in the uncharted lands: against monsters with the line-up in use, and against the boss with one of
// three groups of heroes.
#pragma once

#include <vector>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace UnchartedBattles {

void AttackUnchartedMonster(int cell);
void AttackUnchartedBoss(int cell);  // with the chosen group

// --- The groups, which count from 0. They are saved on the device, but not which one is chosen
constexpr int Groups = 3;
std::vector<HeroIds> heroGroups();  // always `Groups`, without heroes who can't fight
void saveGroups(const std::vector<HeroIds>& groups);
int chosenGroup();
void chooseGroup(int group);
inline HeroIds GetBattleHeros() { return heroGroups()[size_t(chosenGroup())]; }  // of the chosen group

// --- Results
// `ended`: the server has sent the result of a battle that the player hasn't left. `bought`: he has paid for
// the victory, and lightning strikes the monsters before the report.
inline Signal<const MSG_RESP_UNCHARTED_BATTLE_RESULT&> ended, bought;

}  // namespace UnchartedBattles

void InstallUnchartedBattles();
