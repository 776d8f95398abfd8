// What the battle screen shows and allows in each game state. BattleLook.cpp sets what differs from the
// defaults.
#pragma once

#include <cstdint>

// What the battle screen shows about the opponent.
enum class EnemyShown : uint8_t {
    Nothing,
    Name,
    Prize,   // the name, and what a victory brings: the league's ribbons and points
    Stores,  // the name, and what can be robbed
};

enum class SpellsShown : uint8_t { None, Own, Guild, WorldBoss };

struct BattleLook {
    bool beginsAtOnce = false;  // all units fight from the start: the player sends none
    bool fast = false;          // may be speeded up while it runs
    bool ownStores = true;      // shows the player's own coins and dew
    EnemyShown enemy = EnemyShown::Stores;
    bool defeatCosts = true;  // if `enemy` is `Stores`: shows the ribbons that a defeat costs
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

// `state` is an `E_Game_State`. For an unknown one, it returns the look of a raid.
const BattleLook& battleLook(int state);
