// Collects what mills and presses have produced. After a tap on the bubble over one of them the others of the
// same kind follow by themselves until the stores are full.
#pragma once

#include <cstdint>
#include <optional>

#include "Classes/Logic/Player/PerAccount.h"

class Building;
struct MSG_RESP_GAINRESBUILDING;

class Gathering {
public:
    // `ByButton`: the player has used the building's button "Collect", which empties it however little it
    // contains. `ByTap`: he has tapped on the building, which only empties it if it has produced enough.
    enum Way { ByButton, ByTap };
    // Requests what a building has produced. Returns false if nothing was sent, or if the building isn't
    // shown.
    bool gather(Building* building, Way way);
    // Called when the bubble over a building is tapped: begins with this building. Then ignores taps on this
    // kind of building for some seconds.
    void bubbleTapped(Building* building);
    // Called once a second: collects from a few more buildings.
    void update(float seconds);
    void Server_RespGainresBuilding(const MSG_RESP_GAINRESBUILDING& message);

private:
    // How much of a resource is being collected.
    struct Harvest {
        // The player's amount when he tapped on a bubble. If it isn't set, no other buildings with this
        // resource are emptied.
        std::optional<int32_t> before;
        int64_t pending = 0;  // amount requested since then
        bool ignoresTaps = false;
        float sinceTap = 0;  // seconds
    };
    Harvest* harvestOf(const Building& building);  // null if the building produces neither coins nor dew
    void gatherNext();

    Harvest m_coins, m_dew;
    std::optional<size_t> m_next;  // index of the next building; empty if no collecting is going on
};

extern PerAccount<Gathering> playerGathering;
