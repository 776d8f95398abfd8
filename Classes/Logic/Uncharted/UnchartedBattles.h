// How the player sets out from a floor of the uncharted lands: with the line-up in use against monsters, with
// one of three groups of heroes against the boss.
#pragma once

#include <vector>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace UnchartedBattles {

void AttackUnchartedMonster(int cell);
void AttackUnchartedBoss(int cell);

constexpr int Groups = 3;
// Kept on this device. Those who can't fight are left out.
std::vector<HeroIds> heroGroups();
void saveGroups(const std::vector<HeroIds>& groups);
int chosenGroup();
void chooseGroup(int group);
inline HeroIds GetBattleHeros() { return heroGroups()[size_t(chosenGroup())]; }

// How it went. A victory that was bought shows first what became of the others.
inline Signal<const MSG_RESP_UNCHARTED_BATTLE_RESULT&> ended, bought;

}  // namespace UnchartedBattles

void InstallUnchartedBattles();
