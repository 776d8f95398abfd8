// The owner of a base that can be attacked. Its heroes and soldiers defend it.
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

class Opponent : public PlayerBase {
protected:
    using PlayerBase::PlayerBase;

    // Prepares the map of a skin, both for the screen and for the battle, and returns its id.
    static int prepareGround(int32_t skin);
    // Adds a building to the battle, with the hero who is posted on it.
    void joinBattle(Building& building);
    // Adds the heroes in towers, whom the message contains, to the battle.
    void joinTowers(const MSG_RESP_BUILDINGBINDHERO& message);
    // Counts the coins and dew in the buildings, as far as they can be robbed.
    void countStores();
    // Adds soldiers to their barracks, and with `fight` to the battle, too.
    void addSoldiers(int32_t barracks, uint16_t kind, int count, bool fight = true);
};
