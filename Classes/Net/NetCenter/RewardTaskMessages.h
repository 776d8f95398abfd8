// Messages about the tasks on the Notice Board.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Net/Message.h"

struct DonateSoldier {
    uint16_t zero = 0;  // always 0
    uint16_t soldier = 0, count = 0;
};
static_assert(sizeof(DonateSoldier) == 6);

// `task` is the id of a task. The board has an additional task, with an id of its own: to collect the rewards
// of a number of the others.
void RequestGainbattletaskaward(uint16_t task);  // collects the task's reward
void RequestSpeedbattletask(uint16_t task);      // finishes the task at once
void RequestRefreshbattletask();                 // pays for a new board during the pause
void RequestDonateresourcetask(uint16_t task);   // gives the coins or dew that the task takes

struct MSG_REQUEST_DONATESOLDIERTASK {
    Head<MSG_REQUEST_DONATESOLDIERTASK, 1924> head;
    uint32_t sequence;
    uint16_t task;
    int16_t count;
    DonateSoldier soldiers[5];
    uint16_t spare;
};
static_assert(sizeof(MSG_REQUEST_DONATESOLDIERTASK) == 44);

// Sends the soldiers in as many messages as needed, each with at most five kinds.
void RequestDonatesoldiertask(uint16_t task, const std::vector<DonateSoldier>& soldiers);
void RequestBattletaskguide();  // buys the player's first board
// Requests the current tasks. `version` is the version of the tables.
void RequestGoSendGetTask(int16_t version);

struct ExtBattleTask {
    uint32_t progress = 0;
    uint16_t id = 0;
    uint8_t done = 0;       // 1 or 0; for the task of the whole board: how many of its steps are reached
    uint8_t collected = 0;  // 1 or 0; for the task of the whole board: how many of its rewards were collected
};
static_assert(sizeof(ExtBattleTask) == 8);

struct MSG_RESP_EXTBATTLETASKINFO {
    Head<MSG_RESP_EXTBATTLETASKINFO, 1914> head;
    int16_t state, count;  // `state`: a `RewardTasks::State`
    int64_t user;
    int16_t quickFinishes, refreshes;  // paid for today: tasks finished at once, and new boards
    int32_t seconds;                   // until this state ends
    uint32_t scale;                    // factor for amounts that grow with the player
    ExtBattleTask tasks[124];
};
static_assert(offsetof(MSG_RESP_EXTBATTLETASKINFO, tasks) == 28);

struct MSG_RESP_UPDATEBATTLETASKINFO {
    Head<MSG_RESP_UPDATEBATTLETASKINFO, 1916> head;
    ExtBattleTask task;
};

// The player has collected all rewards before the board's time was over, which earns him an extra reward.
struct MSG_RESP_REMAINTIMETASKAWARD {
    Head<MSG_RESP_REMAINTIMETASKAWARD, 1922> head;
    uint16_t task, spare;
    uint32_t remaining;  // seconds that were left of the board's time
};
