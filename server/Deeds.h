// Counts what a player does, for achievements, the first week and the fair. The tasks of the Notice Board are
// informed, too.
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
    // These have the numbers of the tasks on the Notice Board.
    Stage = 101,
    Raid = 103,
    NewHero = 118,
    Spell = 107,
    Night = 108,
};
void did(Account& me, Deed deed, int count = 1);
int done(Account& me, Deed deed);  // how often

}  // namespace sample
