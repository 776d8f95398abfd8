// What the player asks for as a person of rank.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_RESP_GAINNOBILITYAWARD {  // 1038
    MsgHead head;
    uint8_t taken;  // 1: today's box
};

inline void RequestGainNobilityAward() { send(request(1037)); }
// Gifts count from 1.
inline void RequestBuyNobilityGift(int32_t gift) { send(request(1065, gift)); }
