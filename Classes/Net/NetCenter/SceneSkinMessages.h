// Messages about skins for the map of the player's town.
#pragma once

#include "Classes/Net/Message.h"

struct SceneSkin {
    int32_t id;
    int32_t secondsLeft;
    uint8_t owned;
    uint8_t permanent;  // 1: the skin has no time limit
    uint8_t spare[2];
};

struct MSG_RESP_SCENESKININFO {
    Head<MSG_RESP_SCENESKININFO, 3701> head;
    int32_t current;
    int64_t userId;
    uint8_t spare16[8];
    SceneSkin skins[50];
    uint16_t count;
    uint8_t spare626[6];
};
static_assert(sizeof(MSG_RESP_SCENESKININFO) == 632);

struct MSG_RESP_UPDATESCENESKIN {
    Head<MSG_RESP_UPDATESCENESKIN, 3702> head;
    int32_t spare[3];
    int32_t skin;
};

struct MSG_REQUEST_EXCHANGESCENESKIN {
    Head<MSG_REQUEST_EXCHANGESCENESKIN, 3703> head;
    uint32_t sequence;
    int32_t skin;
    // `forPaint` 1: buys the skin for ever, for `SkinPrice`; 0: for some days, for `SkinTimes`.
    uint8_t forPaint, one, spare[2];
};

struct MSG_RESP_EXCHANGESCENESKIN {
    Head<MSG_RESP_EXCHANGESCENESKIN, 3704> head;
    SceneSkin skin;
    uint8_t error;
};

struct MSG_RESP_SWITCHSCENESKIN {
    Head<MSG_RESP_SWITCHSCENESKIN, 3706> head;
    int32_t skin;
};
