// Messages about the rewards for staying in the game.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_RESP_GAINONLINEAWARD {
    // `Refused`: the reward is a hero, and the player has no place for him.
    enum Result : int32_t { Taken = 0, NotYet = 1, Refused = 2 };
    Head<MSG_RESP_GAINONLINEAWARD, 1919> head;
    int32_t result;
    uint8_t step;     // a row of the table, from 0: the next reward, or the one just taken if `isTaken` is 1
    uint8_t isTaken;  // the sample servers send 1 only when no reward is left; `step` has no row then
    uint8_t spare[2];
    uint32_t seconds;  // since the player's login
};
static_assert(sizeof(MSG_RESP_GAINONLINEAWARD) == 16);
inline void RequestGainOnlineAward() { sendOnce(request(1918)); }
