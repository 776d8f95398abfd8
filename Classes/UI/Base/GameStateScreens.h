// How the battle screen looks in each game state. To add a property, add it to `BattleLook`, and set it in
// the .cpp, which also lists the screens that open and close with a state.
#pragma once

#include <cstdint>

// What the battle screen shows about the opponent.
enum class EnemyShown : uint8_t {
    Nothing,
    Name,
    Prize,   // the name, and what a victory brings: the league's honour and points
    Stores,  // the name, and what can be robbed
};

enum class SpellsShown : uint8_t { None, Own, Guild, WorldBoss };

struct BattleLook {
    bool beginsAtOnce = false;  // all units fight from the start: the player sends none
    bool fast = false;          // may be speeded up while it runs
    bool ownStores = true;
    EnemyShown enemy = EnemyShown::Stores;
    bool defeatCosts = true;  // if `enemy` is `Stores`: shows the honour that a defeat costs
    bool damage = true;       // shows the damage in percent, and the stars
    bool robs = true;         // shows what the player robs
    bool soldiers = true;     // the player can send soldiers, not only heroes
    SpellsShown spells = SpellsShown::Own;
    bool bosses = false;         // shows a health bar for each boss
    bool freshHeroes = false;    // `BattleHub::heroCheck` decides which heroes may fight
    bool reported = false;       // waits for a report even if the fight hasn't begun
    bool advises = false;        // shows ways to get stronger after a defeat
    const char* home = nullptr;  // the screen that opens when the player leaves the battle
};

// The look of a raid for unknown states.
const BattleLook& battleLook(int state);
