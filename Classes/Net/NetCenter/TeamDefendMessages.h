// Messages of team defence: each member of a room has a layout of buildings, and together these are the town
// that is defended.
#pragma once

#include <array>

#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Net/SoulArmsRecords.h"

// A cell of the common town.
struct TeamDefendPoint {
    uint8_t x, y;
};

#pragma pack(push, 1)
// The layout of a member. The entries in `porches` and `towers` are in the order in which these buildings are
// in `houses`. Requests contain only the buildings and the ids of their heroes; the servers add the rest.
struct TeamDefendBuilding {
    static constexpr size_t Buildings = 100, Porches = 6, Towers = 9, Levels = 6;

    struct House {
        uint8_t x, y, kind;  // `x`, `y`: its cell in the member's part of the town
    };
    struct PorchHero {  // `id` 0: the porch has no hero. HeroSpec.h explains the other values
        std::array<uint32_t, 7> skin;
        uint16_t kind, talent;
        std::array<uint16_t, 4> posys;
        uint16_t peakLevel;
        uint8_t id, level, skillLevel, posyLevel, hallow, fateLevel, protectorLevel, spare[3];
    };
    struct Crew {
        uint8_t levels[3];         // levels of the tower's bonus, for each quality of heroes
        uint8_t count, heroes[3];  // `heroes`: their ids
    };
    struct KindLevel {  // the level of all the member's buildings of a kind
        uint8_t kind, level;
    };

    uint8_t rotation, count;  // `rotation`: quarter turns of the layout
    House houses[Buildings];
    uint8_t spare302[2];
    PorchHero porches[Porches];
    Crew towers[Towers];
    KindLevel levels[Levels];
    uint8_t spare691;
};
struct TeamDefendPet {
    uint32_t skillExp;
    uint16_t kind, level, hero;  // `hero`: id of the hero whom it follows
    uint8_t spare[10];
};
struct TeamDefendSoulArms {
    uint16_t spare;
    EctypeSoulArms arms;
};
struct TeamDefendHelpers {  // pets and soul arms of the heroes on porches
    TeamDefendPet pets[TeamDefendBuilding::Porches];
    TeamDefendSoulArms arms[TeamDefendBuilding::Porches];
};
#pragma pack(pop)
static_assert(sizeof(TeamDefendBuilding) == 692 && sizeof(TeamDefendBuilding::PorchHero) == 52 &&
              offsetof(TeamDefendBuilding, porches) == 304 && offsetof(TeamDefendBuilding, towers) == 616 &&
              offsetof(TeamDefendBuilding, levels) == 679 &&
              offsetof(TeamDefendBuilding::PorchHero, id) == 42);
static_assert(sizeof(TeamDefendPet) == 20 && sizeof(TeamDefendSoulArms) == 22 &&
              sizeof(TeamDefendHelpers) == 252);

struct MSG_REQUEST_TEAMDEFEND_ROOM {  // 2700: searches for a room; 2713: opens a room
    MsgHead head;
    uint32_t sequence;
    uint8_t spare8[42];
    uint16_t stage;
    TeamDefendBuilding layout;
};
static_assert(sizeof(MSG_REQUEST_TEAMDEFEND_ROOM) == 744);

// Replaces the player's layout while he is in a room.
struct MSG_REQUEST_TEAMDEFEND_CHANGE {
    Head<MSG_REQUEST_TEAMDEFEND_CHANGE, 2705> head;
    uint32_t sequence;
    int64_t userId;
    TeamDefendBuilding layout;
    uint8_t spare708[4];
};
static_assert(sizeof(MSG_REQUEST_TEAMDEFEND_CHANGE) == 712);

// The value is an area in message 2707, a rotation in 2709, and a kind of building in 2734.
struct MSG_REQUEST_TEAMDEFEND_VALUE {
    MsgHead head;
    uint32_t sequence;
    uint8_t spare8[8], value, spare17[7];
};
static_assert(sizeof(MSG_REQUEST_TEAMDEFEND_VALUE) == 24);

// Accepts an invitation.
struct MSG_REQUEST_TEAMDEFEND_AGREE {
    Head<MSG_REQUEST_TEAMDEFEND_AGREE, 2718> head;
    uint32_t sequence;
    uint8_t spare8[40];
    int32_t room;
    uint8_t spare52[4];
    TeamDefendBuilding layout;
    uint8_t spare748[4];
};
static_assert(sizeof(MSG_REQUEST_TEAMDEFEND_AGREE) == 752);

// The player is in a room: in his own one (2714), or in one that the server has found for him (2703).
struct MSG_RESP_TEAMDEFEND_ROOM {
    enum Result : uint8_t {  // also in message 2701
        Entered = 0,
        NoRoom = 1,
        InBattle = 2,
        NotOpen = 3,  // the stage isn't open
        TooWeak = 4,
        NoPlan = 5,
        NoTry = 6
    };
    Head<MSG_RESP_TEAMDEFEND_ROOM, 2703, 2714> head;
    uint8_t result, spare5[11];
    int32_t room;
    uint8_t area, nobility;  // the player's part of the town; in message 2714 also his rank
    uint16_t stage;
    TeamDefendBuilding layout;
    TeamDefendHelpers helpers;
};
static_assert(offsetof(MSG_RESP_TEAMDEFEND_ROOM, helpers) == 716);

// The answer to a player who has accepted an invitation.
struct MSG_RESP_TEAMDEFEND_AGREE {
    enum Result : uint8_t { Entered = 0, NoRoom = 1, Gone = 2, Full = 3, TooWeak = 4, NoPlan = 5, NoTry = 6 };
    Head<MSG_RESP_TEAMDEFEND_AGREE, 2719> head;
    uint8_t result, spare5[11];
    int32_t room;
    uint8_t spare20[4];
    int64_t leader;
    uint8_t area, nobility;
    uint16_t stage;
    TeamDefendBuilding layout;
    TeamDefendHelpers helpers;
};
static_assert(offsetof(MSG_RESP_TEAMDEFEND_AGREE, layout) == 36);

// 2704: another member of the room; 2726: a member when the battle begins.
struct MSG_RESP_TEAMDEFEND_OTHER {
    Head<MSG_RESP_TEAMDEFEND_OTHER, 2704, 2726> head;
    uint8_t spare4[12];
    int64_t userId;
    char name[32];
    uint8_t area, nobility, spare58[2];
    TeamDefendBuilding layout;
    TeamDefendHelpers helpers;
};
static_assert(sizeof(MSG_RESP_TEAMDEFEND_OTHER) <= 1008 &&
              offsetof(MSG_RESP_TEAMDEFEND_OTHER, helpers) == 752);

// A member has another layout.
struct MSG_RESP_TEAMDEFEND_CHANGE {
    enum Result : uint8_t { Changed = 0, Refused = 1 };
    Head<MSG_RESP_TEAMDEFEND_CHANGE, 2706> head;
    uint8_t result, spare5[11];
    int64_t userId;
    TeamDefendBuilding layout;
    TeamDefendHelpers helpers;
};
static_assert(offsetof(MSG_RESP_TEAMDEFEND_CHANGE, helpers) == 716);

// --- The battle

using MSG_RESP_TEAMDEFEND_FIGHTER = MSG_RESP_TEAMDEFEND_OTHER;  // message 2726
// The positions of a member's buildings in the common town, in the order of his layout.
struct MSG_RESP_TEAMDEFEND_PLACES {
    Head<MSG_RESP_TEAMDEFEND_PLACES, 2747> head;
    uint8_t spare4[4];
    int64_t userId;
    TeamDefendPoint places[TeamDefendBuilding::Buildings];
};
static_assert(sizeof(MSG_RESP_TEAMDEFEND_PLACES) == 216);

// The monsters who attack: first soldiers, then heroes.
#pragma pack(push, 1)
struct MSG_RESP_TEAMDEFEND_SOLDIERS {
    Head<MSG_RESP_TEAMDEFEND_SOLDIERS, 2727> head;
    uint8_t count, spare5;
    struct Wave {
        uint16_t frame;  // when the wave enters, in frames since the beginning (30 a second)
        uint8_t count, spare3;
        struct {
            uint8_t kind, level;
            uint16_t count;
        } groups[10];
    } waves[23];
};
struct MSG_RESP_TEAMDEFEND_HEROES {
    Head<MSG_RESP_TEAMDEFEND_HEROES, 2728> head;
    uint8_t count, spare5;
    struct Wave {
        uint16_t frame;
        uint8_t count, spare3;
        struct {
            uint16_t firstId, kind;  // the heroes' ids count from `firstId`
            uint8_t level, skillLevel;
            uint16_t talent;
            uint8_t count, spare;
        } groups[9];
    } waves[10];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_TEAMDEFEND_SOLDIERS::Wave) == 44 &&
              sizeof(MSG_RESP_TEAMDEFEND_HEROES::Wave) == 94);

// --- The levels of the player's buildings: an upgrade counts for all of a kind

// The answer to the request for an upgrade.
struct MSG_RESP_TEAMDEFEND_LEVELUP {
    enum Result : uint8_t { Begun = 0, Refused = 1 };
    Head<MSG_RESP_TEAMDEFEND_LEVELUP, 2735> head;
    uint8_t result, kind, spare6[10];
    uint32_t seconds;  // how long the upgrade takes
};
struct MSG_RESP_TEAMDEFEND_LEVELBOUGHT {  // the player pays to end the wait
    enum Result : uint8_t { Reached = 0, Refused = 1 };
    Head<MSG_RESP_TEAMDEFEND_LEVELBOUGHT, 2737> head;
    uint8_t result, kind, level;
};
struct MSG_RESP_TEAMDEFEND_LEVELREACHED {  // the wait is over
    Head<MSG_RESP_TEAMDEFEND_LEVELREACHED, 2738> head;
    uint8_t kind, level, spare6;
};

// --- Requests

void RequestTeamDefendJoinRoom(uint16_t stage, const TeamDefendBuilding& layout);  // searches for a room
void RequestTeamDefendCancelJoinRoom();
void RequestTeamDefendCreateRoom(uint16_t stage, const TeamDefendBuilding& layout);
void RequestTeamDefendChangeBuilding(const TeamDefendBuilding& layout);
void RequestTeamDefendChangePosition(uint8_t area);
void RequestTeamDefendChangeRatate(uint8_t rotation);  // quarter turns of the layout
void RequestTeamDefendExitRoom();
// `power`: the battle power of the player's layout, which the invited players see.
void RequestTeamDefendInvitePlayer(uint32_t power);  // invites the guild
void RequestTeamDefendInviteFriend(int64_t userId, uint32_t power);
void RequestTeamDefendAgreeInvitePlayer(int32_t room, const TeamDefendBuilding& layout);
void RequestTeamDefendKickPlayer(int64_t userId);
void RequestTeamDefendRoomReady();  // the leader starts the countdown
void RequestTeamDefendBuildingLevelUp(uint8_t kind);
void RequestTeamDefendBuildingLevelUpSpeedUp();            // pays to end the current upgrade at once
void RequestTeamDefendReward(bool ordinary, bool second);  // see `MSG_REQUEST_ROOM_REWARD`
