// Messages about the player's progress: achievements, daily tasks, and the goals of the first week.
#pragma once

#include "Classes/Net/Message.h"

// An achievement, a task of the day, or a task of the first week.
struct AchievementTask {
    uint32_t progress;
    uint8_t id;
    uint8_t level;            // how many levels came before the current one
    uint8_t finished, taken;  // whether the current level is reached, and its reward taken

    bool isClaimable() const { return finished == 1 && taken == 0; }
    bool isDone() const { return finished && taken; }
    int achieved() const { return level + isDone(); }
};
static_assert(sizeof(AchievementTask) == 8);

struct MSG_RESP_ACHIEVEMENTINFO {  // 1901: achievements; 1907: tasks of the day
    Head<MSG_RESP_ACHIEVEMENTINFO, 1901, 1907> head;
    int32_t count;
    uint8_t spare[8];
    AchievementTask tasks[126];
};
static_assert(offsetof(MSG_RESP_ACHIEVEMENTINFO, tasks) == 16 &&
              sizeof(MSG_RESP_ACHIEVEMENTINFO) == MaxMessage);

struct MSG_RESP_UPDATEACHIEVEMENT {  // 1904: an achievement; 1909: a task of the day
    Head<MSG_RESP_UPDATEACHIEVEMENT, 1904, 1909> head;
    AchievementTask task;
};
static_assert(sizeof(MSG_RESP_UPDATEACHIEVEMENT) == 12);

// What a task of the day asks for, and what it pays.
struct MSG_RESP_ACTIVETASKCOMMENT_TEMP {
    char spare[32];
    char text[128];                     // what the player has to do
    int32_t target;                     // the progress that the task needs
    int32_t credits, heroChips, honor;  // rewards; `blueEssence` and `redEssence`, too
    uint8_t hidden, order, id;          // `hidden` 1: isn't shown; `order`: position in the list
    uint8_t kind;                       // an `E_ActiveTaskKind` (Achievements.h), or another number
    int32_t blueEssence, redEssence;
    uint8_t spare2[12];
};
static_assert(sizeof(MSG_RESP_ACTIVETASKCOMMENT_TEMP) == 200 &&
              offsetof(MSG_RESP_ACTIVETASKCOMMENT_TEMP, kind) == 179);

struct MSG_RESP_ACTIVETASKCOMMENT {
    Head<MSG_RESP_ACTIVETASKCOMMENT, 1910> head;
    int32_t count;
    MSG_RESP_ACTIVETASKCOMMENT_TEMP tasks[5];
};

// An achievement that pays several things at once for a limited time.
struct MSG_RESP_REBATEACHIEVEMENT_INFO_TMP {
    struct Reward {
        int32_t amount;
        uint16_t id;          // the item's or hero's id
        uint8_t type, spare;  // `type`: an `E_RewardType`
    };
    uint32_t secondsLeft;
    uint8_t id;  // the achievement's id
    uint8_t rewardCount;
    uint16_t spare;
    Reward rewards[10];
};
static_assert(sizeof(MSG_RESP_REBATEACHIEVEMENT_INFO_TMP) == 88);

struct MSG_RESP_REBATEACHIEVEMENT_INFO {
    Head<MSG_RESP_REBATEACHIEVEMENT_INFO, 1943> head;
    uint8_t count;
    uint8_t spare[3];
    MSG_RESP_REBATEACHIEVEMENT_INFO_TMP tasks[11];
};

// --- The first week

struct MSG_RESP_TARGETTASKINFO {
    Head<MSG_RESP_TARGETTASKINFO, 1945> head;
    uint32_t count;
    uint8_t spare[8];
    uint32_t day;            // from 1
    uint32_t secondsToNext;  // until the next day
    uint8_t open;            // 1: the first week isn't over
    uint8_t spare2[3];
    AchievementTask tasks[124];
};
static_assert(offsetof(MSG_RESP_TARGETTASKINFO, tasks) == 28);

struct MSG_RESP_UPDATETARGETTASK {
    Head<MSG_RESP_UPDATETARGETTASK, 1946> head;
    AchievementTask task;
    uint32_t day;  // the day that the task belongs to
};
static_assert(sizeof(MSG_RESP_UPDATETARGETTASK) == 16);

struct MSG_RESP_GAINTARGETTASKAWARD {
    enum Result : uint8_t { Taken = 0, NoRoom = 2 };
    Head<MSG_RESP_GAINTARGETTASKAWARD, 1948> head;
    uint32_t task;  // a `SevenDayGoal` (SevenDayGoals.h)
    uint8_t result;
    uint8_t spare[3];
};

// --- Attempts that are left in some modes. `bestOfThree` counts used ones

struct MSG_RESP_PLAYERBATTLENUMINFO {
    Head<MSG_RESP_PLAYERBATTLENUMINFO, 1055> head;
    uint16_t dungeons, races, defence, heroBattles, bestOfThree;
    uint16_t teamDungeons, teamDefence;  // 8 minus the attempts that are left, but at least 0
    uint16_t spare;
    uint16_t league, sandTable;
    uint8_t worldBoss, championship;  // `worldBoss` 1: open
};
static_assert(sizeof(MSG_RESP_PLAYERBATTLENUMINFO) == 26);
