// The room in which two players prepare a battle against a dungeon.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/CoopMessages.h"

struct CoopRoom {
    struct Teammate {
        enum State {
            None,   // there is no teammate
            Away,   // hasn't returned from the last battle yet
            Here,   // in the room, but not ready
            Ready,  // waits for the leader to start the battle
            Gone    // has left the battle, and won't return to the room
        };
        State state = None;
        int64_t userId = 0;
        int64_t power = 0;  // battle power of his line-up
        std::string name;
    };
    int32_t id = 0;        // id of the latest room; 0: none
    bool leads = false;    // whether the player leads the room
    bool isReady = false;  // whether the player is ready, while his teammate leads
    // The servers have found the teammate: the battle begins at once, and the room ends with it.
    bool isMatched = false;
    Teammate teammate;

    bool isAlone() const { return teammate.state == Teammate::None; }
    bool mayStart() const { return teammate.state == Teammate::Ready; }
    void enter(int32_t room, bool asLeader) { id = room, leads = asLeader, isReady = isMatched = false; }
};
extern PerAccount<CoopRoom> coopRoom;

// The text for a refusal of the server. For `MSG_RESP_MPVE_READY`, 0 if there is none.
uint32_t coopRefusal(MSG_RESP_MPVE_JOIN::Result result);
uint32_t coopRefusal(MSG_RESP_MPVE_ROOM::Result result);
uint32_t coopRefusal(MSG_RESP_MPVE_READY::Result result);
