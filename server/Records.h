// For requests that have no record of their own.
#pragma once

#include "Classes/Net/Message.h"

namespace sample {

// 0 beyond the message's end.
template <class Number>
Number number(const Message& message, size_t at) {
    Number value = 0;
    if (at + sizeof value <= MaxMessage) std::memcpy(&value, message.bytes() + at, sizeof value);
    return value;
}

}  // namespace sample
