// Invitations to play together. The game stores these records.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

struct RoomInvitation {  // 2616 to a team dungeon, 2717 to a team defence
    Head<RoomInvitation, 2616, 2717> head;
    uint8_t spare4[20];
    char name[32];  // of the player who invites
    int32_t id;
    uint16_t stage, spare62;
    int32_t battlePower;
    uint32_t expires;  // set on arrival: seconds since 1970
    uint8_t details72[8];
};
static_assert(sizeof(RoomInvitation) == 80 && offsetof(RoomInvitation, expires) == 68);

struct CoopInvitation {
    Head<CoopInvitation, 4123> head;
    uint32_t spare;
    int64_t userId;  // the player who is invited
    int64_t inviter;
    char name[32];
    int32_t id, spare60, battlePower, spare68;
};
static_assert(sizeof(CoopInvitation) == 72 && offsetof(CoopInvitation, id) == 56);
