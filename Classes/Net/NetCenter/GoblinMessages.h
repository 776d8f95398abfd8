// Messages about goblins (pedlars on the screen): which ones are in the town with which offer, the tent that
// a goblin puts up, and what it has produced.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

struct GoblinEventInfo {
    int32_t building;  // the goblin's tent; -1: it has none
    uint8_t id;
    uint8_t state;  // the game doesn't use it
    uint16_t kind;  // a row of `T_GoblinEvent`
};
static_assert(sizeof(GoblinEventInfo) == 8);

struct MSG_RESP_GOBLIN_EVENT_INFO {
    Head<MSG_RESP_GOBLIN_EVENT_INFO, 1342> head;
    GoblinEventInfo goblins[5];
    uint32_t refresh;  // seconds until the game has to request the goblins again
    uint8_t count;
};
static_assert(offsetof(MSG_RESP_GOBLIN_EVENT_INFO, count) == 48);
inline void RequestGoblinEventInfo() { send(request(1349)); }

// --- A goblin puts up his tent

struct MSG_REQUEST_GOBLIN_EVENT_TRIGGER {
    Head<MSG_REQUEST_GOBLIN_EVENT_TRIGGER, 1344> head;
    uint32_t sequence;
    int32_t event;    // as `GoblinEventInfo::kind`
    uint16_t one;     // always 1
    uint8_t goblin;   // his id
    uint8_t credits;  // 1: credits free a builder
    uint16_t x, y;    // cell of the tent
};
static_assert(sizeof(MSG_REQUEST_GOBLIN_EVENT_TRIGGER) == 20);

struct MSG_RESP_GOBLIN_EVENT_TRIGGER {
    Head<MSG_RESP_GOBLIN_EVENT_TRIGGER, 1345> head;
    uint32_t spare4;
    int32_t building;  // the new tent
    uint8_t spare12[8];
    uint8_t goblin;
    uint8_t spare21[5];
    uint8_t error;  // 0: the tent is built
};
static_assert(offsetof(MSG_RESP_GOBLIN_EVENT_TRIGGER, error) == 26);

// --- The player takes what a goblin has produced

struct MSG_REQUEST_GOBLIN_RECEIVE {
    Head<MSG_REQUEST_GOBLIN_RECEIVE, 1346> head;
    uint32_t sequence;
    int32_t building;              // the tent
    uint8_t multiplier, spare[3];  // `multiplier` 2: credits pay for twice as much
};
static_assert(sizeof(MSG_REQUEST_GOBLIN_RECEIVE) == 16);

struct MSG_RESP_GOBLIN_RECEIVE {
    Head<MSG_RESP_GOBLIN_RECEIVE, 1347> head;
    int32_t building;
    int32_t amount;     // if `type` isn't `CostItem`
    ItemInfo items[5];  // if `type` is `CostItem`
    uint16_t type;      // an `E_CostType`
    uint8_t itemCount;
    uint8_t error;  // 0: the player has got what the goblin has produced
};
static_assert(sizeof(MSG_RESP_GOBLIN_RECEIVE) == 36);
