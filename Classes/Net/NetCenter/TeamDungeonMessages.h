// Messages of team dungeons. A member's `cell` is one of the 36 from which a dungeon can be attacked. `hero`
// is the kind of the hero who is shown there, `level` that hero's level, and `power` that of the member's
// whole line-up. The game doesn't use `team`, the number of the line-up.
#pragma once

#include <array>

#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Net/SoulArmsRecords.h"

// A hero in a line-up, and his `cell` there. Requests contain only `id` and `cell`; answers have no `id`.
struct RoomLineupHero {
    uint32_t id, spare4;
    uint32_t power;
    uint16_t kind, spare14;
    uint8_t cell, spare17[19];
    uint16_t pet, spare38;  // `pet`: its kind; 0: none
    EctypeSoulArms soulArms;
    uint8_t spare60[32];
};
static_assert(sizeof(RoomLineupHero) == 92 && offsetof(RoomLineupHero, pet) == 36 &&
              offsetof(RoomLineupHero, soulArms) == 40);

struct MSG_REQUEST_ROOM_JOIN {  // 2600: searches for a room; 2612: opens a room
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
    uint8_t spare16[32];
    uint16_t stage;
    uint8_t spare50, count;
    RoomLineupHero heroes[LineupCells];
};
static_assert(sizeof(MSG_REQUEST_ROOM_JOIN) == 880);

struct MSG_REQUEST_ROOM_AGREE {  // accepts an invitation
    Head<MSG_REQUEST_ROOM_AGREE, 2617> head;
    uint32_t sequence;
    uint8_t spare8[40];
    int32_t room;
    uint16_t spare52;
    uint8_t spare54, count;
    RoomLineupHero heroes[LineupCells];
    uint8_t spare884[4];
};
static_assert(sizeof(MSG_REQUEST_ROOM_AGREE) == 888 && offsetof(MSG_REQUEST_ROOM_AGREE, heroes) == 56);

struct MSG_REQUEST_ROOM_CHANGE_LINEUP {
    Head<MSG_REQUEST_ROOM_CHANGE_LINEUP, 2606> head;
    uint32_t sequence;
    uint8_t spare8[8], count, spare17[3];
    RoomLineupHero heroes[LineupCells];
};
static_assert(sizeof(MSG_REQUEST_ROOM_CHANGE_LINEUP) == 848);

struct MSG_REQUEST_ROOM_POSITION {
    Head<MSG_REQUEST_ROOM_POSITION, 2608> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t cell, spare17[7];
};
static_assert(sizeof(MSG_REQUEST_ROOM_POSITION) == 24);

// The room with all its members. It is sent again whenever a member enters, or the leader changes.
struct MSG_RESP_ROOM_ENTER_ROOM {
    Head<MSG_RESP_ROOM_ENTER_ROOM, 2603> head;
    uint8_t spare4[12];
    int32_t room;
    uint8_t spare20[4];
    int64_t leader;
    uint8_t count, spare33[7];
    struct Member {
        int64_t userId;
        uint8_t team, cell;
        char name[32];
        uint16_t hero, level, spare46;  // `hero` 0: he has only a seat so far
        int32_t power, spare52;
    } members[TeamSize];
    uint16_t stage;
};
static_assert(sizeof(MSG_RESP_ROOM_ENTER_ROOM::Member) == 56 &&
              offsetof(MSG_RESP_ROOM_ENTER_ROOM::Member, power) == 48 &&
              offsetof(MSG_RESP_ROOM_ENTER_ROOM, members) == 40 &&
              offsetof(MSG_RESP_ROOM_ENTER_ROOM, stage) == 264);

struct MSG_RESP_ROOM_PLAYER_LINEUP {  // the line-up of a member, which the player wants to see
    Head<MSG_RESP_ROOM_PLAYER_LINEUP, 2605> head;
    uint8_t result, spare5[11];
    int64_t userId;
    uint8_t count, spare25[3];
    RoomLineupHero heroes[LineupCells];
};
static_assert(offsetof(MSG_RESP_ROOM_PLAYER_LINEUP, heroes) == 28);

struct MSG_RESP_ROOM_CHANGE_LINEUP {  // a member has another line-up
    Head<MSG_RESP_ROOM_CHANGE_LINEUP, 2607> head;
    uint8_t result, spare5[11];
    int64_t userId;
    uint8_t team, spare25;
    uint16_t hero, level, spare30;
    int32_t power;
};
static_assert(offsetof(MSG_RESP_ROOM_CHANGE_LINEUP, power) == 32);

struct MSG_RESP_ROOM_CREATE_ROOM {
    enum Result : uint8_t { Opened = 0, NoTeam = 4, NoTry = 5 };  // also in message 2601
    Head<MSG_RESP_ROOM_CREATE_ROOM, 2613> head;
    uint8_t result, spare5[11];
    int32_t room;
    uint8_t team, cell;
    uint16_t stage, hero, level;
    int32_t power;
};
static_assert(sizeof(MSG_RESP_ROOM_CREATE_ROOM) == 32);

struct MSG_RESP_ROOM_AGREE_INVITE {
    enum Result : uint8_t { Entered = 0, Gone = 2, Full = 3, NoTeam = 5, NoTry = 6 };
    Head<MSG_RESP_ROOM_AGREE_INVITE, 2618> head;
    uint8_t result, spare5[11];
    int32_t room;
    uint16_t stage, spare22;
};
static_assert(sizeof(MSG_RESP_ROOM_AGREE_INVITE) == 24);

// The hero's id for each cell of the line-up; 0: empty.
using RoomTeam = std::array<int32_t, LineupCells>;
void RequestJoinRoom(uint16_t stage, const RoomTeam& team);    // searches for a room
void RequestCreateRoom(uint16_t stage, const RoomTeam& team);  // opens a room
void RequestCancelJoinRoom();
void RequesetRoomPlayerLineup(int64_t userId);
void RequestRoomChangeLineup();  // not used
void RequestTeamDungeonChangePos(uint8_t cell);
void RequestTeamDungeonExitRoom();
void RequestTeamDungeonInvitePlayer();  // invites the guild
void RequestTeamDungeonInviteFriend(int64_t userId);
void RequestTeamDungeonAgreeInvite(int32_t room, const RoomTeam& team);
void RequestRoomKickPlayer(int64_t userId);
void RequestTeamDungeonRoomReady();  // the leader starts the countdown
void RequestTeamDungeonInfo();       // requests the records of the battle
// See `MSG_REQUEST_ROOM_REWARD`.
void RequestRoomDungeonReward(bool ordinary, bool second);
