// Records as the servers send and read them.
#pragma once

#include <cstring>
#include <string>

#include "Classes/Net/Message.h"

// As long as its head says.
template <class Record>
std::string bytes(const Record& record) {
    return {reinterpret_cast<const char*>(&record), record.head.length};
}

// 0 beyond the message's end.
template <class Number>
Number number(const std::string& message, size_t at) {
    Number value = 0;
    if (at + sizeof value <= message.size()) std::memcpy(&value, message.data() + at, sizeof value);
    return value;
}
