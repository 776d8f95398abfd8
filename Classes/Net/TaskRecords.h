// How far the player is with a goal, as the server says and counts it.
#pragma once

#include "Classes/Net/Message.h"

// An achievement or a task of the day.
struct AchievementTask {
    uint32_t progress;
    uint8_t id;
    uint8_t level;            // reached so far
    uint8_t finished, taken;  // the present level, and its reward

    bool isClaimable() const { return finished == 1 && taken == 0; }
    bool isDone() const { return finished && taken; }
    int achieved() const { return level + isDone(); }
};
static_assert(sizeof(AchievementTask) == 8);

struct MSG_RESP_ACHIEVEMENTINFO {  // 1901; 1907 for the tasks of the day
    MsgHead head;
    int32_t count;
    uint8_t spare[8];
    AchievementTask tasks[126];
};
static_assert(offsetof(MSG_RESP_ACHIEVEMENTINFO, tasks) == 16 &&
              sizeof(MSG_RESP_ACHIEVEMENTINFO) == MaxMessage);

struct MSG_RESP_UPDATEACHIEVEMENT {  // 1904, and 1909
    MsgHead head;
    AchievementTask task;
};
static_assert(sizeof(MSG_RESP_UPDATEACHIEVEMENT) == 12);

struct MSG_RESP_ACTIVETASKCOMMENT_TEMP {
    char spare[32];
    char text[128];
    int32_t target;
    int32_t credits, heroChips, honor;  // rewards, like the next two
    uint8_t hidden, order, id;
    uint8_t kind;
    int32_t redEssence, blueEssence;
    uint8_t spare2[12];
};
static_assert(sizeof(MSG_RESP_ACTIVETASKCOMMENT_TEMP) == 200 &&
              offsetof(MSG_RESP_ACTIVETASKCOMMENT_TEMP, kind) == 179);

struct MSG_RESP_ACTIVETASKCOMMENT {  // 1910
    MsgHead head;
    int32_t count;
    MSG_RESP_ACTIVETASKCOMMENT_TEMP tasks[5];
};

struct MSG_RESP_REBATEACHIEVEMENT_INFO_TMP {
    struct Reward {
        int32_t amount;
        uint16_t id;  // of the item or hero
        uint8_t type, spare;
    };
    uint32_t secondsLeft;
    uint8_t id;  // of the achievement
    uint8_t rewardCount;
    uint16_t spare;
    Reward rewards[10];
};
static_assert(sizeof(MSG_RESP_REBATEACHIEVEMENT_INFO_TMP) == 88);

struct MSG_RESP_REBATEACHIEVEMENT_INFO {  // 1943
    MsgHead head;
    uint8_t count;
    uint8_t spare[3];
    MSG_RESP_REBATEACHIEVEMENT_INFO_TMP tasks[11];
};
