// What counts for the tasks on the Notice Board.
#pragma once

#include <cstdint>

namespace sample {

class Account;

enum class BoardTask : uint16_t {
    Stage = 101,
    Raid = 103,
    NewHero = 106,
    Spell = 107,
    Night = 108,
    Soldiers = 111
};
// Every task of this kind comes closer.
void helpTasks(Account& me, BoardTask kind, int count = 1);

}  // namespace sample
