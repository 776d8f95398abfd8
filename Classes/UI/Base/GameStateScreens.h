// What only screens know about the game states: which of them open and close with a state stands in the .cpp,
// and here how the screen over a battle looks in each mode. Add your column, and fill it there.
#pragma once

#include <cstdint>

// What the screen says about the other side.
enum class EnemyShown : uint8_t {
    Nothing,
    Name,
    Prize,   // and what a victory brings: the league's honour and points
    Stores,  // and what lies there to be taken
};

enum class SpellsShown : uint8_t { None, Own, Guild, WorldBoss };

struct BattleLook {
    bool beginsAtOnce = false;  // all fight by themselves: nobody deploys
    bool fast = false;          // may be speeded up while it runs
    bool ownStores = true;
    EnemyShown enemy = EnemyShown::Stores;
    bool defeatCosts = true;  // honour, by the player's rank
    bool damage = true;       // percent and stars
    bool robs = true;         // what is taken comes home
    bool soldiers = true;     // beside the heroes
    SpellsShown spells = SpellsShown::Own;
    bool bosses = false;         // a bar for each
    bool freshHeroes = false;    // only those who haven't fallen today may go
    bool reported = false;       // also when nobody was sent in
    bool advises = false;        // after a defeat: ways to grow stronger
    const char* home = nullptr;  // the screen that the player finds when he leaves
};

// That of a raid for states that have nothing of their own.
const BattleLook& battleLook(int state);
