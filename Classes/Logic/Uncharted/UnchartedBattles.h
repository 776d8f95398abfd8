// Battles in the uncharted lands: against monsters with the line-up in use, and against the boss with one of
// three groups of heroes.
#pragma once

#include <vector>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace UnchartedBattles {

void AttackUnchartedMonster(int cell);
void AttackUnchartedBoss(int cell);

constexpr int Groups = 3;
// The groups are saved on the device. Heroes who can't fight are left out.
std::vector<HeroIds> heroGroups();
void saveGroups(const std::vector<HeroIds>& groups);
int chosenGroup();
void chooseGroup(int group);
inline HeroIds GetBattleHeros() { return heroGroups()[size_t(chosenGroup())]; }

// `ended`: the server has sent the result of a battle that the player hasn't left. `bought`: he has paid for
// the victory, and lightning strikes the monsters before the report.
inline Signal<const MSG_RESP_UNCHARTED_BATTLE_RESULT&> ended, bought;

}  // namespace UnchartedBattles

void InstallUnchartedBattles();
