// Battles that begin at the sand table: against guards, against the owner of a shared field, and against the
// boss.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace SandTableBattles {

// Attacks the guards on the hero's field. `lineup`: what `CHeroTeamMgr::GetEnableHeroTeamId` returns.
void AttackSandTableMonster(int lineup);
// Attacks the owner of a shared field. `field`: the `id` in its MSG_RESP_SANDTABLEPVPFIELD_TEMP. The server
// checks whether he can be attacked.
void AttackSandTablePlayer(int64_t field);
// `helper`: a friend whose heroes help; 0: none.
void AttackSandTableBoss(BossAttack attack, int64_t helper);
// Whether the player's home line-up has heroes. If not, he is told so.
bool hasLineup();
// Handles the result of a battle. The reward for a boss is shown at the table (`SandTableEvents::bossFell`).
void Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& message);

// The server has sent the result of a battle that the player hasn't left.
inline Signal<const MSG_RESP_SAND_TABLE_BATTLE_RESULT&> ended;
// The player has paid for the victory: lightning strikes the guards before the report.
inline Signal<const MSG_RESP_SAND_TABLE_BATTLE_RESULT&> bought;

}  // namespace SandTableBattles

void InstallSandTableBattles();
