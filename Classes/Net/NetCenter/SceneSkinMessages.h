// Messages about skins for the map of the player's town.
#pragma once

#include "Classes/Net/Message.h"

struct SceneSkin {
    int32_t id;           // also the id of the map
    int32_t secondsLeft;  // until the player loses the skin, unless it is `permanent`
    uint8_t owned;        // 1: the player can use it
    uint8_t permanent;    // 1: the skin has no time limit
    uint8_t spare[2];
};

struct MSG_RESP_SCENESKININFO {
    Head<MSG_RESP_SCENESKININFO, 3701> head;
    int32_t current;  // the skin that the town has
    int64_t userId;   // the town's owner
    uint8_t spare16[8];
    SceneSkin skins[50];
    uint16_t count;
    uint8_t spare626[6];
};
static_assert(sizeof(MSG_RESP_SCENESKININFO) == 632);

struct MSG_RESP_UPDATESCENESKIN {  // as `MSG_RESP_SWITCHSCENESKIN`
    Head<MSG_RESP_UPDATESCENESKIN, 3702> head;
    int32_t spare[3];
    int32_t skin;
};

struct MSG_REQUEST_EXCHANGESCENESKIN {  // buys a skin
    Head<MSG_REQUEST_EXCHANGESCENESKIN, 3703> head;
    uint32_t sequence;
    int32_t skin;
    uint8_t forGood;  // 1: for ever, for `T_SceneSkinData::SkinPrice`; 0: for some days, for `SkinTimes`
    uint8_t one;      // always 1
    uint8_t spare[2];
};

struct MSG_RESP_EXCHANGESCENESKIN {
    Head<MSG_RESP_EXCHANGESCENESKIN, 3704> head;
    SceneSkin skin;
    uint8_t error;  // 0: the player has bought the skin, and the town has it now
};

struct MSG_RESP_SWITCHSCENESKIN {  // the town has another skin
    Head<MSG_RESP_SWITCHSCENESKIN, 3706> head;
    int32_t skin;
};
