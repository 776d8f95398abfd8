// Messages about dungeons: starting and sweeping one, attempts and rewards. The records of the enemies' towns
// are in DungeonsRecords.h. In answers, `result` 0 means success.
#pragma once

#include <vector>

#include "Classes/Net/Message.h"

struct MSG_RESP_PASSECTYPE {  // all stages that the player has passed
    Head<MSG_RESP_PASSECTYPE, 1803> head;
    int32_t count;
    int64_t spare;
    struct {
        uint16_t id;
        uint8_t stars, spare;
    } dungeons[252];
};
static_assert(sizeof(MSG_RESP_PASSECTYPE) == MaxMessage);

struct MSG_RESP_ADDECTYPENUM {  // sent whenever the number of attempts changes
    Head<MSG_RESP_ADDECTYPENUM, 1808> head;
    uint8_t attempts;  // how many the player has now
    uint8_t spare[3];
    uint32_t refreshTime;  // seconds until he gets another attempt; 0: he has all
};

struct MSG_RESP_ECTYPE_CLEAN {  // the result of a sweep
    Head<MSG_RESP_ECTYPE_CLEAN, 1811> head;
    uint8_t result;
    uint8_t count;  // of heroes who have gained experience
    uint16_t spare;
    uint16_t dungeon, spare2;
    uint32_t heroClips;  // keepsakes that the player has got
    struct {
        uint8_t hero, spare[3];
        int32_t exp;       // the hero's experience now; 0: unchanged
        uint32_t peakExp;  // his peak experience now; 0: unchanged
    } heroes[84];
};
static_assert(sizeof(MSG_RESP_ECTYPE_CLEAN) == MaxMessage);

// Gifts for the stars of a valley (`group`). `reward`: the last one that the player has taken, as an index in
// the valley's list.
struct MSG_RESP_ECTYPEREWARD {  // the player has just taken gifts
    Head<MSG_RESP_ECTYPEREWARD, 1814> head;
    uint8_t result;
    uint8_t reward;
    uint16_t spare;
    uint16_t group;
};
struct MSG_RESP_ECTYPESECTIONREWARD {  // sent at login
    Head<MSG_RESP_ECTYPESECTIONREWARD, 1815> head;
    uint8_t spare[12];
    uint8_t count, spare2;
    struct {
        uint16_t group, reward;
    } groups[50];
};
static_assert(sizeof(MSG_RESP_ECTYPESECTIONREWARD) == 218);

struct MSG_REQUEST_ECTYPEINFO {  // starts a dungeon
    Head<MSG_REQUEST_ECTYPEINFO, 1800> head;
    uint32_t sequence;
    uint32_t dungeon;
    uint8_t revives, padding[3];
};
static_assert(sizeof(MSG_REQUEST_ECTYPEINFO) == 16);

constexpr size_t MostInSweep = 6;  // heroes who learn something from a sweep
struct MSG_REQUEST_ECTYPECLEAN {   // sweeps a stage
    Head<MSG_REQUEST_ECTYPECLEAN, 1812> head;
    uint32_t sequence;
    uint32_t dungeon;
    uint8_t count;
    uint8_t heroes[11];
};
static_assert(sizeof(MSG_REQUEST_ECTYPECLEAN) == 24);

// Starts a dungeon. If `revives` is true, the player's dead heroes are revived before.
void RequestEctypeInfo(uint32_t dungeon, bool revives);
void RequestAddEctypeNum();  // buys attempts
// Sweeps a stage: wins it without a battle. `heroes`: those who gain the experience.
void RequestEctypeClean(uint32_t dungeon, const std::vector<int32_t>& heroes);
// Takes all gifts for the stars of this valley that the player can have by now. Returns false if the request
// isn't sent (`sendOnce`).
bool RequestEctypeReward(int32_t group);

// The player's damage to the leader of the world boss's legion: see BossReports.cpp.
struct MSG_REQUEST_WORLDBOSSLEADERATTACKHP {
    Head<MSG_REQUEST_WORLDBOSSLEADERATTACKHP, 3325> head;
    uint32_t sequence;
    int64_t user, damage;
    uint16_t kills;  // how often the leader has died
    uint8_t reserved[6];
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSSLEADERATTACKHP) == 32);
