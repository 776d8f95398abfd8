// Messages about the rewards for staying in the game.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_RESP_GAINONLINEAWARD {
    enum Result : int32_t { Taken = 0, NotYet = 1, Refused = 2 };
    Head<MSG_RESP_GAINONLINEAWARD, 1919> head;
    int32_t result;
    uint8_t step;     // the next reward, from 0; if `isTaken` is 1, the reward that was just taken
    uint8_t isTaken;  // the sample servers send 1 only when no reward is left
    uint8_t spare[2];
    uint32_t seconds;  // since the player's login
};
static_assert(sizeof(MSG_RESP_GAINONLINEAWARD) == 16);
inline void RequestGainOnlineAward() { sendOnce(request(1918)); }
