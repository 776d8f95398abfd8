// Collecting what mills and presses have produced. One tap is enough: the others of the same kind follow by
// themselves, as long as the stores have room for what they hold.
#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "Classes/Logic/Player/PerAccount.h"

class Building;
struct MSG_RESP_GAINRESBUILDING;

class Gathering {
public:
    // True when the server has been asked. By a tap only from buildings that have enough.
    bool gather(Building* building, bool tapped);
    // On the bubble over a building: starts with this one. More taps within a moment count for nothing.
    void tapped(Building* building);
    // Once a second: a few more of those that are left.
    void update(float seconds);
    void Server_RespGainresBuilding(const MSG_RESP_GAINRESBUILDING& message);

private:
    struct Resource {
        std::optional<int32_t> before;  // what the player had when the walk for it began
        int64_t pending = 0;            // asked for since
        bool tapped = false;
        float sinceTap = 0;
    };
    Resource* resourceOf(const Building& building);
    void walk();

    std::array<Resource, 2> m_resources;  // money and crystal
    std::optional<size_t> m_next;         // the building whose turn it is; none while nothing goes on
};

extern PerAccount<Gathering> playerGathering;
