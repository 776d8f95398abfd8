// Messages that team dungeons and team defence share.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_ROOM_BATTLE_AUTO {
    Head<MSG_REQUEST_ROOM_BATTLE_AUTO, 2640> head;
    uint32_t sequence;
    uint8_t spare8[8];
    uint8_t on, mode, spare18[6];  // `mode`: a `TeamMode`
};
static_assert(sizeof(MSG_REQUEST_ROOM_BATTLE_AUTO) == 24);

struct MSG_RESP_ROOM_BATTLE_AUTO {
    Head<MSG_RESP_ROOM_BATTLE_AUTO, 2641> head;
    uint8_t spare4[12];
    uint8_t result, on, spare18, persons;
};
static_assert(sizeof(MSG_RESP_ROOM_BATTLE_AUTO) == 20);

// The state of the search for a room: `persons` of `places` are taken.
struct MSG_RESP_TEAM_QUEUE {
    Head<MSG_RESP_TEAM_QUEUE, 2601, 2701> head;
    uint8_t result, places, spare6[2];
    int64_t userId;  // read only in message 2701
    uint8_t persons;
};
static_assert(offsetof(MSG_RESP_TEAM_QUEUE, persons) == 16);

struct MSG_RESP_ROOM_ENTRIES {  // the attempts that are left
    Head<MSG_RESP_ROOM_ENTRIES, 2633, 2733> head;
    uint8_t left, spare5[3];
    uint32_t seconds;  // until the next attempt
};
static_assert(sizeof(MSG_RESP_ROOM_ENTRIES) == 12);

struct MSG_REQUEST_ROOM_REWARD {
    Head<MSG_REQUEST_ROOM_REWARD, 2642, 2745> head;
    uint32_t sequence;
    // `second`: sparks pay for the same reward once more.
    uint8_t ordinary, second, spare10[2];  // `ordinary` 0: takes the reward for the first victory
};
static_assert(sizeof(MSG_REQUEST_ROOM_REWARD) == 12);

struct MSG_RESP_ROOM_REWARD {
    enum Result : uint8_t { Given = 0, Refused = 1 };
    Head<MSG_RESP_ROOM_REWARD, 2643, 2746> head;
    uint32_t firstRewards;  // a bit for each stage whose first reward was taken
    uint8_t result, done;   // `done` 0: the player can now open the reward boxes
};

struct RoomPlayerReward {
    int64_t userId;
    char name[32];
    uint32_t item;
    uint16_t count, spare46;
};
static_assert(sizeof(RoomPlayerReward) == 48);

struct MSG_RESP_ROOM_RESULT {
    Head<MSG_RESP_ROOM_RESULT, 2630, 2730> head;
    uint8_t won, count, spare6[2];
    RoomPlayerReward rewards[4];
    uint8_t spare200[19];
    uint8_t isFirst;  // 1: the first victory in this stage
    uint16_t stage, spare222;
};
static_assert(sizeof(MSG_RESP_ROOM_RESULT) == 224 && offsetof(MSG_RESP_ROOM_RESULT, isFirst) == 219);

// The invited player receives a RoomInvitation.
struct MSG_REQUEST_ROOM_INVITE {  // 2634, 2739: invites a friend
    Head<MSG_REQUEST_ROOM_INVITE, 2634, 2739> head;
    uint32_t sequence;
    uint8_t spare8[8];
    int64_t userId;
    uint8_t spare24[40];
    uint32_t power, spare68;
};
static_assert(sizeof(MSG_REQUEST_ROOM_INVITE) == 72 && offsetof(MSG_REQUEST_ROOM_INVITE, power) == 64);

struct MSG_REQUEST_ROOM_INVITE_GUILD {
    Head<MSG_REQUEST_ROOM_INVITE_GUILD, 2614, 2715> head;
    uint32_t sequence;
    uint8_t spare8[40];
    uint32_t spare48, spare52, power, spare60;
};
static_assert(sizeof(MSG_REQUEST_ROOM_INVITE_GUILD) == 64 &&
              offsetof(MSG_REQUEST_ROOM_INVITE_GUILD, power) == 56);

struct MSG_REQUEST_ROOM_PLAIN {  // messages 2602, 2610, 2621, 2636, 2702, 2711, 2722
    MsgHead head;
    uint32_t sequence;
    uint8_t spare8[8];
};
static_assert(sizeof(MSG_REQUEST_ROOM_PLAIN) == 16);

struct MSG_REQUEST_ROOM_USER {  // message 2604; 2619 and 2720 are MSG_REQUEST_ROOM_KICK
    MsgHead head;
    uint32_t sequence;
    uint8_t spare8[8];
    int64_t userId;
};
struct MSG_REQUEST_ROOM_KICK : MSG_REQUEST_ROOM_USER {
    uint8_t spare24[8];
};
static_assert(sizeof(MSG_REQUEST_ROOM_USER) == 24 && sizeof(MSG_REQUEST_ROOM_KICK) == 32);

struct MSG_RESP_ROOM_USER {  // `result` is only used in message 2721
    Head<MSG_RESP_ROOM_USER, 2611, 2712, 2721> head;
    uint8_t result, spare5[11];
    int64_t userId;
};
struct MSG_RESP_ROOM_VALUE {  // 2609: a cell; 2708: an area; 2710: a rotation
    Head<MSG_RESP_ROOM_VALUE, 2609, 2708, 2710> head;
    uint8_t spare4[12];
    int64_t userId;
    uint8_t value;
};
static_assert(offsetof(MSG_RESP_ROOM_VALUE, value) == 24);
struct MSG_RESP_ROOM_READY {
    Head<MSG_RESP_ROOM_READY, 2622, 2723> head;
    uint8_t spare4[12];
    uint8_t seconds;
};
