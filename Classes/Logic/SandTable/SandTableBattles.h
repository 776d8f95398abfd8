// How the player sets out from the sand table: against guards, against whoever has a field, and against the
// boss.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Signal.h"

namespace SandTableBattles {

// The guards at whose feet the hero stands, with one of the player's line-ups.
void AttackSandTableMonster(int lineup);
void AttackSandTablePlayer(int64_t field);
// For sparks, when no attack is free; with a friend's heroes, or 0.
void AttackSandTableBoss(bool paid, int64_t helper);
// No line-up has anybody in it: says so.
bool hasLineup();
// One of them is over. What a boss brings is seen at the table.
void Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& message);

// How it went. A victory that was bought shows first what became of the others.
inline Signal<const MSG_RESP_SAND_TABLE_BATTLE_RESULT&> ended, bought;

}  // namespace SandTableBattles

void InstallSandTableBattles();
