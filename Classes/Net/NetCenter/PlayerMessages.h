// Requests about the signed-in player.
#pragma once

#include <cstdint>

#include "Classes/Net/Message.h"

// The sign of life, every 30 seconds.
void RequestActive();
void RequestNoticeVersion();
// What the partner's players have in his own coin.
void RequestVelmoraCash();

struct MSG_RESP_ACTIVE {  // 1004: the clocks stand the other way round than in 1047
    Head<MSG_RESP_ACTIVE, 1004, 1047> head;
    uint32_t spare4;
    uint32_t clock2;
    uint32_t spare12;
    uint32_t clock;
};

struct MSG_RESP_CREATEROLE {
    Head<MSG_RESP_CREATEROLE, 1001> head;
    uint8_t spare[12];
    uint8_t result;
    uint8_t spare17[3];
    char name[32];
};

struct MSG_RESP_INITDAILYDATA {
    Head<MSG_RESP_INITDAILYDATA, 1047> head;
    uint32_t spare4;
    uint32_t clock;
    uint32_t spare12;
    uint32_t clock2;
};

struct MSG_RESP_UPDATEMONEY {
    Head<MSG_RESP_UPDATEMONEY, 1006> head;
    uint8_t kind;
    uint8_t spare[3];
    int32_t value;
};
