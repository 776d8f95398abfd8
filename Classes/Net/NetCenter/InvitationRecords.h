// Invitations to play together. The game stores these records.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

struct RoomInvitation {  // 2616 to a team dungeon, 2717 to a team defence
    Head<RoomInvitation, 2616, 2717> head;
    uint8_t spare4[20];
    char name[32];  // of the player who invites
    int32_t id;     // of the room
    uint16_t stage, spare62;
    int32_t battlePower;  // of the player who invites
    uint32_t expires;     // in seconds since 1970; the game sets it when the message arrives
    uint8_t spare72[8];
};
static_assert(sizeof(RoomInvitation) == 80 && offsetof(RoomInvitation, expires) == 68);

struct CoopInvitation {  // to a battle of two players
    Head<CoopInvitation, 4123> head;
    uint32_t spare;
    int64_t userId;  // the player who is invited
    int64_t inviter;
    char name[32];  // of the inviter
    int32_t id;     // of the room
    int32_t spare60;
    int32_t battlePower;  // of the inviter
    int32_t spare68;
};
static_assert(sizeof(CoopInvitation) == 72 && offsetof(CoopInvitation, id) == 56);
