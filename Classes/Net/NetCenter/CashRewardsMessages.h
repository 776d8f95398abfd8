// What is paid out, on the wire.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_GAINCASHAWARD {
    Head<MSG_REQUEST_GAINCASHAWARD, 1905> head;
    uint32_t sequence;
    uint8_t take, task;
    uint8_t spare[2];
};
static_assert(sizeof(MSG_REQUEST_GAINCASHAWARD) == 12);
