// Messages about relics. An `equipment` id is a relic at a certain level.
#pragma once

#include "Classes/Net/Message.h"

// Gives a relic to these heroes, and takes it from all others.
struct MSG_REQUEST_HALLOW_EQUIP {
    Head<MSG_REQUEST_HALLOW_EQUIP, 2902> head;
    uint32_t sequence;
    uint8_t equipment, count, heroes[6];
};
static_assert(sizeof(MSG_REQUEST_HALLOW_EQUIP) == 16);

struct MSG_RESP_HALLOW_INFO {  // all relics that the player has
    Head<MSG_RESP_HALLOW_INFO, 2901> head;
    uint8_t count, equipment[25], spare[2];
};
static_assert(sizeof(MSG_RESP_HALLOW_INFO) == 32);

struct MSG_RESP_HALLOW_EQUIP {
    enum : uint8_t { Equipped = 0 };
    Head<MSG_RESP_HALLOW_EQUIP, 2903> head;
    uint8_t result, equipment, count, heroes[6], spare;
};
static_assert(sizeof(MSG_RESP_HALLOW_EQUIP) == 14);

// 2905: equipment was upgraded, and `id` is the old one; 2907: a relic was unlocked, and `id` is this relic.
// For an upgrade, any `result` but `Done` is a refusal; for a relic, only those from `Refused` to
// `LastRefusal`.
struct MSG_RESP_HALLOW_CHANGE {
    enum : uint8_t { Done = 0, Refused = 1, LastRefusal = 3 };
    Head<MSG_RESP_HALLOW_CHANGE, 2905, 2907> head;
    uint8_t result, id;
};

// A hero has taken a relic, perhaps from `previousHero`. `equipment` 0: the hero has laid down his relic.
struct MSG_RESP_HERO_HALLOW_EQUIP {
    enum : uint8_t { Equipped = 0 };
    Head<MSG_RESP_HERO_HALLOW_EQUIP, 2909> head;
    uint8_t result, hero, equipment, previousHero;
};
static_assert(sizeof(MSG_RESP_HERO_HALLOW_EQUIP) == 8);
