// Relics as they go over the wire. An equipment id names a relic at one of its levels.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_HALLOW_EQUIP {
    Head<MSG_REQUEST_HALLOW_EQUIP, 2902> head;
    uint32_t sequence;
    uint8_t equipment, count, heroes[6];
};
static_assert(sizeof(MSG_REQUEST_HALLOW_EQUIP) == 16);

struct MSG_RESP_HALLOW_INFO {
    Head<MSG_RESP_HALLOW_INFO, 2901> head;
    uint8_t count, equipment[25], spare[2];
};
static_assert(sizeof(MSG_RESP_HALLOW_INFO) == 32);

struct MSG_RESP_HALLOW_EQUIP {
    Head<MSG_RESP_HALLOW_EQUIP, 2903> head;
    uint8_t result, equipment, count, heroes[6], spare;
};
static_assert(sizeof(MSG_RESP_HALLOW_EQUIP) == 14);

struct MSG_RESP_HALLOW_CHANGE {  // 2905 raised: the equipment before; 2907 unlocked: the relic
    Head<MSG_RESP_HALLOW_CHANGE, 2905, 2907> head;
    uint8_t result, id;
};

struct MSG_RESP_HERO_HALLOW_EQUIP {
    Head<MSG_RESP_HERO_HALLOW_EQUIP, 2909> head;
    uint8_t result, hero, equipment, previousHero;
};
static_assert(sizeof(MSG_RESP_HERO_HALLOW_EQUIP) == 8);
