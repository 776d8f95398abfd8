// Messages about the boss that the members of a guild fight together.
#pragma once

#include <vector>

#include "Classes/Net/Message.h"

// --- Answers

struct GuildBossRank {
    char name[32];
    uint8_t unused32[4];
    uint32_t damage;
    int64_t userId;
};
static_assert(sizeof(GuildBossRank) == 48);

#pragma pack(push, 1)
struct MSG_RESP_CONSORTIABOSSINFOEX {
    Head<MSG_RESP_CONSORTIABOSSINFOEX, 2303> head;
    int32_t onlyHP;     // HP of a single boss
    int64_t userId;     // the player whom these values are for
    int32_t firstDone;  // not 0: the guild is done with single bosses for today
    int32_t seconds;    // until the boss leaves
    uint8_t boss;       // id of the current boss, or of the last one; 0: none
    uint8_t rankCount;
    uint8_t firstPlanned;  // id of the single boss who wakes up by himself every day; 0: none
    uint8_t firstSlot;     // when this boss wakes up, in half hours since midnight
    uint8_t unused28[4];
    GuildBossRank ranks[10];
    int32_t hp[3];       // HP of each boss of a pair
    int32_t secondDone;  // these three `second…` values are for bosses in pairs
    uint8_t hpCount;     // how many bosses are fought together; for a single boss, `onlyHP` has the HP
    uint8_t secondPlanned, secondSlot;
    uint8_t restingType;  // members can't wake a boss of this `GuildBoss::Type` for `restSeconds`
    uint32_t restSeconds;
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_CONSORTIABOSSINFOEX) == 536);

struct MSG_RESP_CONSORTIABOSSINFO_SELF {  // follows `MSG_RESP_CONSORTIABOSSINFOEX`
    Head<MSG_RESP_CONSORTIABOSSINFO_SELF, 2295> head;
    uint8_t unused4[12];
    uint16_t rank;  // from 0
    uint8_t unused18[6];
    uint32_t damage, reward;  // of this player
    uint8_t count;
    uint8_t unused33[3];
    uint32_t rewards[10];  // for the first ranks
    uint8_t rewardKind;    // as `T_ConsortiaBoss::RewardType`
    uint8_t unused77[3];
};
static_assert(sizeof(MSG_RESP_CONSORTIABOSSINFO_SELF) == 80);

struct MSG_CENTERSERVER_OPENCONSORTIABOSS {
    // `SlotTaken`: the other boss is set for this time.
    enum Result : uint32_t { Opened = 0, NotOpened = 1, SlotTaken = 3 };
    Head<MSG_CENTERSERVER_OPENCONSORTIABOSS, 545> head;
    uint32_t result;
};
struct MSG_RESP_CONSORTIA_BOSS_SET_TIMEREX {
    enum Result : uint8_t { Planned = 0, SlotTaken = 3 };  // `SlotTaken`: the other boss is set for this time
    Head<MSG_RESP_CONSORTIA_BOSS_SET_TIMEREX, 2306> head;
    uint8_t unused4[12];
    uint8_t result;
};

// --- Requests

// 2286: fights the boss; 2296: pays to fight him again at once; 2302: requests his state.
struct MSG_REQUEST_GUILDBOSS {
    MsgHead head;
    uint32_t sequence;
    uint8_t unused8[8];
};
struct MSG_REQUEST_OPENCONSORTIABOSS {  // wakes a boss
    Head<MSG_REQUEST_OPENCONSORTIABOSS, 2282> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t boss;
    uint8_t unused20[4];
};
struct MSG_REQUEST_CONSORTIABOSSSETTIME {  // sets when a boss wakes up by himself
    Head<MSG_REQUEST_CONSORTIABOSSSETTIME, 2305> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t boss;
    uint8_t slot;  // half hours since midnight
    uint8_t set;   // 0: cancels the daily boss
    uint8_t unused19[5];
};
static_assert(sizeof(MSG_REQUEST_GUILDBOSS) == 16 && sizeof(MSG_REQUEST_OPENCONSORTIABOSS) == 24 &&
              sizeof(MSG_REQUEST_CONSORTIABOSSSETTIME) == 24);

struct MSG_REQUEST_ATTACKCONSORTIABOSSHPEX {  // reports the end of a fight
    Head<MSG_REQUEST_ATTACKCONSORTIABOSSHPEX, 2304> head;
    uint32_t sequence;
    uint8_t reserved[8];
    int32_t damage[3];  // to each boss of a pair, or only to the first
    uint32_t boss;
    uint8_t count;
    uint8_t reserved2[7];
};
static_assert(sizeof(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX) == 40);

void RequestConsortiaBossInfo();
void RequestOpenConsortiaBoss(int32_t boss);  // wakes the boss now
// Lets the boss wake up every day at this time, in half hours since midnight. `set`: false cancels it.
void RequestConsortiaBossSetTime(uint8_t boss, bool set, uint8_t slot);
// Fights the boss with these heroes. `paid`: the player pays to fight again at once.
void RequestEnterConsortiaBoss(bool paid, const std::vector<int32_t>& heroes);
