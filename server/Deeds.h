// Counts what a player does, for all features that reward it.
#pragma once

#include <cstdint>

namespace sample {

class Account;

// Accounts are saved with these numbers.
enum class Deed : uint16_t {
    GatherDew = 1,  // counts the dew, not how often
    TrainSoldier = 3,
    BoardTask,
    Lesson,  // a hero has learned from other heroes
    Egg,     // an egg was drawn
    Race,
    Talent,        // a talent was drawn without tea
    HeroBattle,    // victory over invading heroes
    LeagueBattle,  // victory in the league
    BossFight,
    TeamDungeon,
    // These have the numbers of the same kinds of tasks on the Notice Board.
    Stage = 101,  // victory on the Fog Road, or a sweep
    Raid = 103,   // victory in a raid, but not in practice
    Spell = 107,
    Night = 108,  // victory over Grumbles who attack the town
    NewHero = 118,
};
// Adds to the count, and to the progress of the player's tasks. For victories, he gets whetstones, too.
void did(Account& me, Deed deed, int count = 1);
int done(Account& me, Deed deed);  // the count so far

}  // namespace sample
