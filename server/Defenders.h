// For modes in which the server counts the enemies who are still alive.
#pragma once

#include <span>
#include <tuple>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "server/Account.h"

namespace sample {

// The enemies in the current battle, in modes that count them.
struct Siege {
    std::vector<uint16_t> heroes;  // ids of the enemy's heroes who are still alive
    int soldiers = 0;              // enemy soldiers who are still alive
    bool came = false;             // whether the enemies have come
    auto fields() { return std::tie(heroes, soldiers, came); }

    void begin() { *this = {.came = true}; }
    bool isOver() const { return came && heroes.empty() && soldiers <= 0; }
};

// Counts an enemy who has died: the hero with this id, or a soldier, of whom only the number is known.
void loseAttacker(Account& me, bool isHero, uint16_t id);
// Begins a battle in the player's town. The server simulates it, too.
void defendHome(Account& me, E_Game_State mode);

// Return the highest night that the player has won (Defence.cpp), and the highest level of invading heroes
// that he has beaten (HeroBattle.cpp).
int nightsHeld(Account& me);
int invadersBeaten(Account& me);

// Divides experience among the player's heroes with these ids, and sends the client their new totals.
void teach(Account& me, std::span<const uint8_t> heroes, int experience);

}  // namespace sample
