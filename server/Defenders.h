// Battles in which a town defends itself, and who of the attackers has fallen.
#pragma once

#include <span>
#include <tuple>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "server/Account.h"

namespace sample {

struct Siege {
    std::vector<uint16_t> heroes;  // who still stands, by the numbers they were sent with
    int soldiers = 0;
    bool came = false;  // who ends the battle before that hasn't won
    auto fields() { return std::tie(heroes, soldiers, came); }

    void begin() { *this = {.came = true}; }
    bool isOver() const { return came && heroes.empty() && soldiers <= 0; }
};

void loseAttacker(Account& me, bool hero, uint16_t id);
// All who live at home fight, and the servers see who falls.
void defendHome(Account& me, E_Game_State mode);

// How far he has come: the last night that he has held, and the highest level of the invaders.
int nightsHeld(Account& me);
int invadersBeaten(Account& me);

// They share it, and the game hears how much each has now.
void teach(Account& me, std::span<const uint8_t> heroes, int experience);

}  // namespace sample
