// Records of achievements, which the player completes level by level.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

// A page of achievements.
struct TaskTitle {
    uint16_t BaseKind = 0;  // the kind of the tasks on this page
    int32_t TextID = 0;     // its title
};

// Values of `TaskLevelInfo::RewardType`: what a level of an achievement pays.
enum E_TaskReward : int32_t {
    TaskPaysCredits = 1,
    TaskPaysRedInk = 2,
    TaskPaysBlueInk = 3,
    TaskPaysRibbons = 4,
    TaskPaysKeepsakes = 5,
    TaskPaysItem = 6,
    TaskPaysSeveral = 7,  // an item; if there are extra rewards, a tap on it lists them
    TaskPaysThanks = 8,
};

struct TaskLevelInfo {
    int16_t ItemID = 0, ItemNum = 0;  // an item that the level pays besides `RewardNum`; 0: none
    int32_t RewardNum = 0, RewardType = TaskPaysRibbons;
    // What has to be reached: `BuildLevel` of the building `BuildID`, or else `Num`. For a goal of battle
    // power, `Fighting_Power` is set, too. `SkillID` is a hero who is the reward.
    int32_t BuildLevel = 0, BuildID = 0, Fighting_Power = 0, Num = 0, SkillID = 0;
    int32_t TextId = 0, TextId2 = 0;  // what the player has to do; the second one isn't used
    int32_t Exploit = 0;              // above 0: a reward of thanks waits while the player's thanks are full

    int32_t target() const { return BuildLevel > 0 ? BuildLevel : Num; }
    // The reward with an `E_RewardType`, without an item that the level pays besides it. An `amount` of 0:
    // nothing.
    Goods reward() const;
};

// An achievement.
struct ExtendTaskInfo {
    int32_t KindID = 0;  // its id
    int32_t NameID = 0;
    // `Hide` 1: the task is listed with the small rewards instead, sorted by `OrderID`.
    uint8_t OrderID = 0, Hide = 0;
    bool ShareID = false;  // not used
    std::string ImageIcon;
    std::vector<TaskLevelInfo> Levels;
};
