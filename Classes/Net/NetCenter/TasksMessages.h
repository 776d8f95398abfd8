// Messages about the player's goals and tasks.
#pragma once

#include <cstdint>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

void RequestGainAchieveAward(int32_t task);
void RequestGainActiveTaskAward(int32_t task);
void RequestGainTargetTaskAward(int32_t task);  // for goals of the first week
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

struct MSG_RESP_DELETEACHIEVEMENT {
    Head<MSG_RESP_DELETEACHIEVEMENT, 1940> head;
    uint8_t task;
};

struct MSG_RESP_REBATEACHIEVEMENT_REWARD {
    Head<MSG_RESP_REBATEACHIEVEMENT_REWARD, 1941> head;
    int8_t result;  // 2: the bag is full; 3: the player can't carry more of `item`
    uint8_t spare;
    uint16_t item;
};

struct MSG_RESP_GIFTHEROREWARD {
    Head<MSG_RESP_GIFTHEROREWARD, 1949> head;
    int32_t count;
    ItemInfo heroes[254];
};

struct MSG_REQUEST_PUSHUSER {
    Head<MSG_REQUEST_PUSHUSER, 6004> head;
    uint32_t sequence;
    int64_t user;
    uint8_t spare[8];
};
static_assert(sizeof(MSG_REQUEST_PUSHUSER) == 24);
