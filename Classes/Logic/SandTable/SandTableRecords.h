// What the server tells of the sand table's fields.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

// One of the player's own fields.
struct MSG_RESP_SANDTABLEBUILDINFO_TEMP {
    int16_t cell;
    uint8_t level, spare3;
    uint32_t spare4;
    uint32_t stored;
};
struct MSG_RESP_SANDTABLEBUILDINFO {  // 2116
    MsgHead head;
    int16_t count;
    uint8_t spare[10];
    MSG_RESP_SANDTABLEBUILDINFO_TEMP fields[16];
};
static_assert(sizeof(MSG_RESP_SANDTABLEBUILDINFO) == 208);

// A find, or a guard.
struct MSG_RESP_SANDTABLEVENT_TEMP {
    int16_t cell;
    uint16_t id;  // of the find, or of the guard's team
    uint8_t state, spare5;
    static constexpr uint8_t Over = 1;
};
struct MSG_RESP_SANDTABLEVENT {  // 2117
    MsgHead head;
    uint8_t spare4[4];
    int16_t count;
    uint8_t spare10[14];
    MSG_RESP_SANDTABLEVENT_TEMP events[16];
};
static_assert(sizeof(MSG_RESP_SANDTABLEVENT) == 120);
struct MSG_RESP_SANDTABLEECTYPE {  // 2118
    MsgHead head;
    int16_t count;
    uint8_t spare[10];
    MSG_RESP_SANDTABLEVENT_TEMP teams[16];
};
static_assert(sizeof(MSG_RESP_SANDTABLEECTYPE) == 112);

// A field that belongs to whoever has taken it last.
struct MSG_RESP_SANDTABLEPVPFIELD_TEMP {
    int64_t id, owner;
    int32_t seconds;  // since he took it
    uint32_t stored;  // his
    int32_t exp;
    int32_t toGather;  // by this player
    uint8_t spare32[2], cell, spare35[13];
};
static_assert(sizeof(MSG_RESP_SANDTABLEPVPFIELD_TEMP) == 48);
struct MSG_RESP_SANDTABLEPVPFIELD {  // 2102
    MsgHead head;
    uint8_t spare4, count, spare6[10];
    MSG_RESP_SANDTABLEPVPFIELD_TEMP fields[21];
};
static_assert(offsetof(MSG_RESP_SANDTABLEPVPFIELD, fields) == 16);

struct MSG_RESP_SP_INFO {  // 2113
    MsgHead head;
    uint32_t recovery;  // seconds until there is more stamina
    int32_t purchases;  // today
    uint16_t stamina, spare14;
    int32_t exp;
    uint16_t cell, spare22;
    uint32_t blueEssence, redEssence;
};
static_assert(sizeof(MSG_RESP_SP_INFO) == 32);
