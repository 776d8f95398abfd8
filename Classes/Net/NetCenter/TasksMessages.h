// Messages about the player's goals and tasks.
#pragma once

#include <cstdint>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

// These request the reward of an achievement, of a task of the day, and of a goal of the first week.
void RequestGainAchieveAward(int32_t task);
void RequestGainActiveTaskAward(int32_t task);
void RequestGainTargetTaskAward(int32_t task);

// Tasks of the day that the game reports as done, by their ids.
enum E_NoticedTask : uint8_t {
    TaskToShare = 7,
    TaskToVisitSandTable = 29,
    TaskToOpenPartnerPanel = 174,
    TaskToSeeRanks = 176,
    TaskToMoveBuilding = 177,
    TaskToSeeSoldier = 178,
    TaskToOpenHelp = 179,
};
// Reports that the player has done a task of the day, such as opening a screen.
void RequesCompleteActiveTask(int32_t task);
// Requests the player's attempts in some modes. The answer is passed to the screens that show them.
void RequestBattleNum();

struct MSG_RESP_DELETEACHIEVEMENT {  // an achievement is no longer listed
    Head<MSG_RESP_DELETEACHIEVEMENT, 1940> head;
    uint8_t task;
};

// An achievement's extra reward.
struct MSG_RESP_REBATEACHIEVEMENT_REWARD {
    enum Result : int8_t { BagFull = 2, CantCarryMore = 3 };  // other values: the reward was taken
    Head<MSG_RESP_REBATEACHIEVEMENT_REWARD, 1941> head;
    int8_t result;
    uint8_t spare;
    uint16_t item;
};

struct MSG_RESP_GIFTHEROREWARD {  // keepsakes of heroes that were in a gift bag
    Head<MSG_RESP_GIFTHEROREWARD, 1949> head;
    int32_t count;
    ItemInfo heroes[254];
};

// Requests the gift for a player who was called back by a notification.
struct MSG_REQUEST_PUSHUSER {
    Head<MSG_REQUEST_PUSHUSER, 6004> head;
    uint32_t sequence;
    int64_t user;  // from the notification
    uint8_t spare[8];
};
static_assert(sizeof(MSG_REQUEST_PUSHUSER) == 24);
