// Messages that team dungeons and team defence share. Where a record has several numbers, those below 2700
// belong to team dungeons, and the others to team defence.
#pragma once

#include "Classes/Net/Message.h"

constexpr size_t TeamSize = 4;  // the most members of a room

// --- The queue of players who wait for a room

// `on`: the battle may begin without asking the player.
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
    uint8_t result, on, spare18, persons;  // `persons`: in the queue
};
static_assert(sizeof(MSG_RESP_ROOM_BATTLE_AUTO) == 20);

// The answer to a player who wants to wait for a room. `persons`: how many of the `seats` are taken.
struct MSG_RESP_TEAM_QUEUE {
    Head<MSG_RESP_TEAM_QUEUE, 2601, 2701> head;
    // `result`: as in the answer to a request for a room of the player's own: MSG_RESP_ROOM_CREATE_ROOM or
    // MSG_RESP_TEAMDEFEND_ROOM.
    uint8_t result, seats, spare6[2];
    int64_t userId;  // read only in message 2701
    uint8_t persons;
};
static_assert(offsetof(MSG_RESP_TEAM_QUEUE, persons) == 16);

struct MSG_RESP_ROOM_TRIES {
    Head<MSG_RESP_ROOM_TRIES, 2633, 2733> head;
    uint8_t left, spare5[3];
    uint32_t seconds;  // until the player gets one more try; 0: he has all
};
static_assert(sizeof(MSG_RESP_ROOM_TRIES) == 12);

// --- The end of a battle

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
    RoomPlayerReward rewards[TeamSize];
    uint8_t spare200[19];
    uint8_t isFirst;  // 1: the player's first victory in this stage
    uint16_t stage, spare222;
};
static_assert(sizeof(MSG_RESP_ROOM_RESULT) == 224 && offsetof(MSG_RESP_ROOM_RESULT, isFirst) == 219);

struct MSG_REQUEST_ROOM_REWARD {
    Head<MSG_REQUEST_ROOM_REWARD, 2642, 2745> head;
    uint32_t sequence;
    // `ordinary` 1: takes the reward from the box; 0: the one for the first victory in a stage. `second` 1:
    // also pays sparks to get it twice.
    uint8_t ordinary, second, spare10[2];
};
static_assert(sizeof(MSG_REQUEST_ROOM_REWARD) == 12);

struct MSG_RESP_ROOM_REWARD {
    enum Result : uint8_t { Given = 0, Refused = 1 };
    Head<MSG_RESP_ROOM_REWARD, 2643, 2746> head;
    uint32_t firstRewards;  // a bit for each stage whose first reward was taken
    uint8_t result, done;   // `done` 0: the player can now open the reward boxes
};

// --- Invitations. The invited players receive a `RoomInvitation`

struct MSG_REQUEST_ROOM_INVITE {  // invites a friend
    Head<MSG_REQUEST_ROOM_INVITE, 2634, 2739> head;
    uint32_t sequence;
    uint8_t spare8[8];
    int64_t userId;
    uint8_t spare24[40];
    uint32_t power, spare68;  // `power`: battle power of the player's plan; 0 for team dungeons
};
static_assert(sizeof(MSG_REQUEST_ROOM_INVITE) == 72 && offsetof(MSG_REQUEST_ROOM_INVITE, power) == 64);

struct MSG_REQUEST_ROOM_INVITE_GUILD {
    Head<MSG_REQUEST_ROOM_INVITE_GUILD, 2614, 2715> head;
    uint32_t sequence;
    uint8_t spare8[40];
    uint32_t spare48, spare52, power, spare60;  // `power`: as for a friend
};
static_assert(sizeof(MSG_REQUEST_ROOM_INVITE_GUILD) == 64 &&
              offsetof(MSG_REQUEST_ROOM_INVITE_GUILD, power) == 56);

// --- The room

// Leaves the queue (2602, 2702) or the room (2610, 2711), starts the countdown (2621, 2722), or requests the
// data of the battle (2636).
struct MSG_REQUEST_ROOM_PLAIN {
    MsgHead head;
    uint32_t sequence;
    uint8_t spare8[8];
};
static_assert(sizeof(MSG_REQUEST_ROOM_PLAIN) == 16);

struct MSG_REQUEST_ROOM_USER {  // message 2604: requests a member's line-up
    MsgHead head;
    uint32_t sequence;
    uint8_t spare8[8];
    int64_t userId;
};
struct MSG_REQUEST_ROOM_KICK : MSG_REQUEST_ROOM_USER {  // messages 2619, 2720: the leader removes a member
    uint8_t spare24[8];
};
static_assert(sizeof(MSG_REQUEST_ROOM_USER) == 24 && sizeof(MSG_REQUEST_ROOM_KICK) == 32);

struct MSG_RESP_ROOM_USER {  // a member has left, or was removed (2721)
    Head<MSG_RESP_ROOM_USER, 2611, 2712, 2721> head;
    uint8_t result, spare5[11];  // `result`: only used in message 2721
    int64_t userId;
};
struct MSG_RESP_ROOM_VALUE {  // a member has chosen another cell (2609), area (2708) or rotation (2710)
    Head<MSG_RESP_ROOM_VALUE, 2609, 2708, 2710> head;
    uint8_t spare4[12];
    int64_t userId;
    uint8_t value;
};
static_assert(offsetof(MSG_RESP_ROOM_VALUE, value) == 24);
struct MSG_RESP_ROOM_READY {
    Head<MSG_RESP_ROOM_READY, 2622, 2723> head;
    uint8_t spare4[12];
    uint8_t seconds;  // until the battle begins; 0: the countdown stops
};
