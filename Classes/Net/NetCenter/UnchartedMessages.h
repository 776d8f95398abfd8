// Messages about the uncharted lands. Monsters are described in BossRecords.h, the player's line-ups in
// HeroTeamRecords.h.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

#pragma pack(push, 1)
struct UnchartedMonster {
    char name[32];
    uint8_t cell;
};

struct UnchartedMap {
    uint16_t map;
    uint8_t group, heroCell, monsterCount;  // `group`: a `T_UNC_GROUP`
    UnchartedMonster monsters[8];
    uint8_t boss, bossCell, noBoss, bossRewardTaken;
};
static_assert(sizeof(UnchartedMonster) == 33 && sizeof(UnchartedMap) == 273);

struct MSG_RESP_UNCHARTED_INFO {
    Head<MSG_RESP_UNCHARTED_INFO, 3801> head;
    uint32_t scoreSeconds;  // until the score no longer counts
    uint8_t spare8[8];
    uint32_t rewardWaits, reference, score, spare28;  // `reference`: a score to aim for
    uint16_t sp, floor;
    uint32_t season;  // seconds until the season, or the pause between two, ends
    // `status`: a `Player_Uncharted::Status`; `passes`: battles that can still be won for credits
    uint8_t status, freeResets, spare42, passes;
    UnchartedMap map;
    uint8_t spare317[3];
};
struct MSG_RESP_UNCHARTED_SYNC_MAPINFO {
    Head<MSG_RESP_UNCHARTED_SYNC_MAPINFO, 3804> head;
    uint32_t score, reference;
    uint8_t spare12[12];
    uint32_t spare24;
    uint16_t sp, floor;
    uint8_t freeResets, spare33, passes;
    enum : uint8_t { Moved = 0, NextFloor = 1, FreeReset = 2, PaidReset = 3, Changed = 4, OnlySp = 5 } kind;
    UnchartedMap map;
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_UNCHARTED_INFO) == 320 && offsetof(MSG_RESP_UNCHARTED_INFO, map) == 44);
static_assert(offsetof(MSG_RESP_UNCHARTED_SYNC_MAPINFO, map) == 36);

// Values of `result` in the answers. `UnchartedOver`: the season has ended.
enum UnchartedResult : uint8_t { UnchartedDone = 0, UnchartedOver = 1, UnchartedRefused = 2 };
enum UnchartedMove : uint8_t { UnchartedWalks = 0, UnchartedDown = 1, UnchartedFree = 2, UnchartedPaid = 3 };

struct MSG_RESP_UNCHARTED_REFRESH {
    Head<MSG_RESP_UNCHARTED_REFRESH, 3803> head;
    uint8_t result, kind, spare6[10];
    uint16_t sp;  // `sp` and `cell`: the player's values, which the game reads if a move was refused
    uint8_t cell, spare19;
};
static_assert(offsetof(MSG_RESP_UNCHARTED_REFRESH, cell) == 18);

struct MSG_RESP_UNCHARTED_BATTLE_FORCE {
    Head<MSG_RESP_UNCHARTED_BATTLE_FORCE, 3812> head;
    uint8_t result, spare5;
    uint16_t score, sp;  // that were won
};
struct MSG_RESP_UNCHARTED_BATTLE_RESULT {
    Head<MSG_RESP_UNCHARTED_BATTLE_RESULT, 3813> head;
    uint16_t sp, score;  // that were won
    uint8_t spare8[8];
    uint16_t item, count;
    uint8_t won, kind;  // `kind`: `Boss` after a battle against a boss
    static constexpr uint8_t Boss = 1;
    uint16_t spare22;
};
static_assert(sizeof(MSG_RESP_UNCHARTED_BATTLE_RESULT) == 24);

struct UnchartedSeasonReward {
    uint16_t type, spare;
    int32_t amount;
};
struct MSG_RESP_UNCHARTED_SEASON_REWARD {
    Head<MSG_RESP_UNCHARTED_SEASON_REWARD, 3816> head;
    uint8_t result, count, spare6[2];
    uint32_t score, rank;
    uint8_t spare16[8];
    UnchartedSeasonReward rewards[5];
};
static_assert(sizeof(MSG_RESP_UNCHARTED_SEASON_REWARD) == 64);

// --- Requests

struct MSG_REQUEST_UNCHARTED_INFO {
    Head<MSG_REQUEST_UNCHARTED_INFO, 3800> head;
    uint32_t sequence;
    int64_t user;
    uint8_t spare16[40];
};
static_assert(sizeof(MSG_REQUEST_UNCHARTED_INFO) == 56);
struct MSG_REQUEST_UNCHARTED_MOVE {
    Head<MSG_REQUEST_UNCHARTED_MOVE, 3802> head;
    uint32_t sequence;
    int64_t user;
    uint8_t kind, cell;
    uint16_t steps;
    uint8_t spare20[4];
};
static_assert(sizeof(MSG_REQUEST_UNCHARTED_MOVE) == 24);
struct MSG_REQUEST_UNCHARTED_MONSTER_LINEUP {
    Head<MSG_REQUEST_UNCHARTED_MONSTER_LINEUP, 3807> head;
    uint32_t sequence;
    int64_t user;
    uint8_t cell, spare17[7];
};
static_assert(sizeof(MSG_REQUEST_UNCHARTED_MONSTER_LINEUP) == 24);
struct MSG_REQUEST_UNCHARTED_BATTLE {
    Head<MSG_REQUEST_UNCHARTED_BATTLE, 3809> head;
    uint32_t sequence;
    uint8_t cell, kind, spare10[2];
};
static_assert(sizeof(MSG_REQUEST_UNCHARTED_BATTLE) == 12);
struct MSG_REQUEST_UNCHARTED_SEASON_REWARD {
    Head<MSG_REQUEST_UNCHARTED_SEASON_REWARD, 3815> head;
    uint32_t sequence;
    int64_t user;
};
static_assert(sizeof(MSG_REQUEST_UNCHARTED_SEASON_REWARD) == 16);

void RequestUnchartedInfo();
void RequestUnchartedMove(int cell, int steps);
void RequestUnchartedRefresh(UnchartedMove kind);
void RequestUnchartedMonsterLineup(int cell);
void RequestUnchartedBattle(int cell, uint8_t kind);
void RequestUnchartedSeasonReward();
inline void RequestUnchartedBattleForce() { send(request(3811)); }
