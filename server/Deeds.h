// What a player does: achievements, the first week and the fair count it, and the Notice Board looks on.
#pragma once

#include <cstdint>

namespace sample {

class Account;

enum class Deed : uint16_t {
    GatherDew = 1,
    TrainSoldier = 3,
    BoardTask,
    Lesson,
    Egg,
    Race,
    Talent,
    HeroBattle,
    LeagueBattle,
    BossFight,
    TeamDungeon,
    // These are numbered as the board's tasks.
    Stage = 101,
    Raid = 103,
    NewHero = 118,
    Spell = 107,
    Night = 108,
};
void did(Account& me, Deed deed, int count = 1);
int done(Account& me, Deed deed);  // so often

}  // namespace sample
