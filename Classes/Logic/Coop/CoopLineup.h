// The player's saved line-up for battles of two players. He chooses it in `MultiBattleFrame`.
#pragma once

#include "Classes/Net/NetCenter/CoopMessages.h"

namespace CoopLineup {

constexpr int PowerPart = 10;  // players see a tenth of their heroes' power

CoopTeam team();
bool isComplete();  // whether the line-up has all heroes that a battle needs
int64_t power();    // as both players see it

}  // namespace CoopLineup
