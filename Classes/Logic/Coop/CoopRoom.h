// The room in which two players prepare a battle against a dungeon.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"

struct CoopRoom {
    struct Teammate {
        int64_t userId = 0;  // 0: there is no teammate
        int64_t power = 0;   // battle power of his line-up
        std::string name;
    };
    int32_t id = 0;      // 0: the player is in no room
    bool leads = false;  // whether the player leads the room
    Teammate teammate;

    void enter(int32_t room, bool asLeader) { id = room, leads = asLeader; }
};
extern PerAccount<CoopRoom> coopRoom;
