// Messages about the daily award for players with a VIP level.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_RESP_GAINVIPAWARD {
    enum Refusal : uint8_t { Granted = 0, NoHeroPlace = 1, NoVipLevel = 2 };
    Head<MSG_RESP_GAINVIPAWARD, 1036> head;
    uint8_t taken;    // 1: today's award was taken
    uint8_t refused;  // a `Refusal`
    uint8_t spare6[2];
    int32_t hero;  // the new hero's id among the player's heroes; -1: the award contains none
    uint16_t kind;
    uint8_t spare14[2];
    int32_t talent;
};
static_assert(sizeof(MSG_RESP_GAINVIPAWARD) == 20);

inline void RequestGainVipAward() { sendOnce(request(1035)); }
