// Whoever's base the player attacks: a neighbour, or monsters that the server describes. Who lives there also
// defends it.
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

class Opponent : public PlayerBase {
protected:
    using PlayerBase::PlayerBase;

    // The map of a skin, seen and known to the battle; which one it is.
    static int prepareGround(int32_t skin);
    // A building fights, with the hero of a porch or post; and those of its towers, as a message lists them.
    void joinBattle(Building& building);
    void joinTowers(const MSG_RESP_BUILDINGBINDHERO& message);
    // As much as the stores hold, by the share that can be taken.
    void countStores();
    // They come to their barracks, and into the battle.
    void defend(int32_t barracks, uint16_t kind, int count, bool battle = true);

private:
    bool guards(int32_t building) const;
};
