// Battles that begin at the sand table: against guards, against the owner of a shared field, and against the
// boss.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace SandTableBattles {

// Attacks the guards on the hero's field with one of the player's line-ups.
void AttackSandTableMonster(int lineup);
void AttackSandTablePlayer(int64_t field);
// `paid`: for sparks, since no free attack is left. `helper`: a friend whose heroes help; 0: none.
void AttackSandTableBoss(bool paid, int64_t helper);
// Whether the player's home line-up has heroes. If not, he is told so.
bool hasLineup();
// Handles the result of a battle. The reward for a boss is shown at the table (`SandTableEvents::bossFell`).
void Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& message);

// `ended`: the server has sent the result of a battle that the player hasn't left. `bought`: he has paid for
// the victory, and lightning strikes the guards before the report.
inline Signal<const MSG_RESP_SAND_TABLE_BATTLE_RESULT&> ended, bought;

}  // namespace SandTableBattles

void InstallSandTableBattles();
