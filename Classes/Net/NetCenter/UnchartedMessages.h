// Messages about the uncharted lands. Monsters are described in BossRecords.h, the player's line-ups in
// HeroTeamRecords.h.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

// What the player requests about his floor. `UnchartedDown`: the next floor. `UnchartedFree`,
// `UnchartedPaid`: to begin the floor anew.
enum UnchartedMove : uint8_t { UnchartedWalks = 0, UnchartedDown = 1, UnchartedFree = 2, UnchartedPaid = 3 };
// The result in the answers. `UnchartedOver`: the season has ended.
enum UnchartedResult : uint8_t { UnchartedDone = 0, UnchartedOver = 1, UnchartedRefused = 2 };

// --- The floor

#pragma pack(push, 1)
struct UnchartedMonster {
    char name[32];
    uint8_t cell;
};

struct UnchartedMap {
    uint16_t map;                    // its id in the tables
    uint8_t group;                   // id of a `T_UNC_GROUP`
    uint8_t heroCell, monsterCount;  // `heroCell`: where the player's hero is
    UnchartedMonster monsters[8];    // the monsters that aren't beaten yet
    uint8_t boss;                    // id of a `T_UNC_BOSS`
    uint8_t bossCell, noBoss;        // `noBoss` 1: the boss is beaten
    uint8_t bossRewardTaken;         // 1: his gift on this floor has been won
};
static_assert(sizeof(UnchartedMonster) == 33 && sizeof(UnchartedMap) == 273);

struct MSG_RESP_UNCHARTED_INFO {
    Head<MSG_RESP_UNCHARTED_INFO, 3801> head;
    uint32_t scoreSeconds;  // until the score no longer counts
    uint8_t spare8[8];
    uint32_t rewardWaits;  // 1: the reward of the last season can be collected
    uint32_t reference;    // a score to aim for
    uint32_t score, spare28;
    uint16_t sp, floor;           // `sp`: stamina
    uint32_t season;              // seconds until the season, or the pause between two, ends
    uint8_t status;               // a `Player_Uncharted::Status`
    uint8_t freeResets, spare42;  // `freeResets`: how often the player can begin a floor anew for free
    uint8_t passes;               // battles on this floor that can still be won for credits
    UnchartedMap map;
    uint8_t spare317[3];
};
// The player's floor has changed. The fields have the same meaning as in `MSG_RESP_UNCHARTED_INFO`.
struct MSG_RESP_UNCHARTED_SYNC_MAPINFO {
    Head<MSG_RESP_UNCHARTED_SYNC_MAPINFO, 3804> head;
    uint32_t score, reference;
    uint8_t spare12[12];
    uint32_t spare24;
    uint16_t sp, floor;
    uint8_t freeResets, spare33, passes;
    // `Moved` to `PaidReset` have the numbers of `UnchartedMove`. `OnlySp`: only the stamina has changed.
    enum : uint8_t { Moved = 0, NextFloor = 1, FreeReset = 2, PaidReset = 3, Changed = 4, OnlySp = 5 } kind;
    UnchartedMap map;
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_UNCHARTED_INFO) == 320 && offsetof(MSG_RESP_UNCHARTED_INFO, map) == 44);
static_assert(offsetof(MSG_RESP_UNCHARTED_SYNC_MAPINFO, map) == 36);

// The answer to `MSG_REQUEST_UNCHARTED_MOVE`.
struct MSG_RESP_UNCHARTED_REFRESH {
    Head<MSG_RESP_UNCHARTED_REFRESH, 3803> head;
    UnchartedResult result;
    UnchartedMove kind;
    uint8_t spare6[10];
    uint16_t sp;  // `sp` and `cell`: the player's values, which the game reads if a move was refused
    uint8_t cell, spare19;
};
static_assert(offsetof(MSG_RESP_UNCHARTED_REFRESH, cell) == 18);

// --- Results

// The answer to `RequestUnchartedBattleForce`.
struct MSG_RESP_UNCHARTED_BATTLE_FORCE {
    Head<MSG_RESP_UNCHARTED_BATTLE_FORCE, 3812> head;
    UnchartedResult result;
    uint8_t spare5;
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
    uint16_t type, spare;  // `type`: as in `SeasonReward` of StaticDB_Uncharted.h
    int32_t amount;
};
struct MSG_RESP_UNCHARTED_SEASON_REWARD {
    Head<MSG_RESP_UNCHARTED_SEASON_REWARD, 3816> head;
    UnchartedResult result;
    uint8_t count, spare6[2];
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
    UnchartedMove kind;
    uint8_t cell;    // `cell` and `steps` are set only if the player walks
    uint16_t steps;  // the length of the path to the cell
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
    uint8_t cell, kind;  // `kind`: as in `MSG_RESP_UNCHARTED_BATTLE` (BossRecords.h)
    uint8_t spare10[2];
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
void RequestUnchartedRefresh(UnchartedMove kind);  // for all moves but `UnchartedWalks`
void RequestUnchartedMonsterLineup(int cell);
void RequestUnchartedBattle(int cell, uint8_t kind);  // `kind`: as in `MSG_RESP_UNCHARTED_BATTLE`
void RequestUnchartedSeasonReward();
// Wins the last battle against monsters for sparks.
constexpr uint16_t UnchartedBattleForce = 3811;
inline void RequestUnchartedBattleForce() { send(request(UnchartedBattleForce)); }
