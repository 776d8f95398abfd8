// Messages about the rewards and gifts for ranks.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_RESP_GAINNOBILITYAWARD {
    Head<MSG_RESP_GAINNOBILITYAWARD, 1038> head;
    uint8_t taken;  // 1: today's reward was taken
};

inline bool RequestGainNobilityAward() { return sendOnce(request(1037)); }
// `gift` is the number of its rank, from 1.
inline void RequestBuyNobilityGift(int32_t gift) { sendOnce(request(1065, gift)); }

struct MSG_RESP_BUYNOBILITYGIFT {
    Head<MSG_RESP_BUYNOBILITYGIFT, 1066> head;
    uint8_t result, spare[3];  // `result` 0: bought; others: refused
    uint64_t bought;           // bit n: the gift of rank n, from 1
};
static_assert(offsetof(MSG_RESP_BUYNOBILITYGIFT, bought) == 8);
