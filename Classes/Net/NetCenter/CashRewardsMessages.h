// Messages about rewards for small tasks, such as rating the game. The tasks are those of
// `CashRewards::Task`.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_GAINCASHAWARD {
    Head<MSG_REQUEST_GAINCASHAWARD, 1905> head;
    uint32_t sequence;
    uint8_t take, task;  // `take` 0: reports that the task is done; 1: takes its reward
    uint8_t spare[2];
};
static_assert(sizeof(MSG_REQUEST_GAINCASHAWARD) == 12);

struct MSG_RESP_GAINCASHAWARD {
    Head<MSG_RESP_GAINCASHAWARD, 1906> head;
    uint32_t mask;  // bits 0 to 15: the tasks that are done; 16 to 31: those whose reward was taken
};

// Whether players are rewarded for bringing back old friends, and the text that invites these friends.
struct MSG_RESP_SHAREINFOSTATUS {
    Head<MSG_RESP_SHAREINFOSTATUS, 1939> head;
    uint8_t isOn;
    char text[512], spare;
};
static_assert(sizeof(MSG_RESP_SHAREINFOSTATUS) == 518);
