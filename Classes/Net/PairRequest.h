// A request with two 16-bit numbers; in many requests the second is 0.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_PAIR {
    MsgHead head;
    uint32_t sequence;
    uint16_t first, second;
};
static_assert(sizeof(MSG_REQUEST_PAIR) == 12);

inline MSG_REQUEST_PAIR requestPair(uint16_t id, int first, int second = 0) {
    auto m = request<MSG_REQUEST_PAIR>(id);
    m.first = uint16_t(first);
    m.second = uint16_t(second);
    return m;
}
