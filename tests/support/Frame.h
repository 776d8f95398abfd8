// A message of any length with some values in it, as a server might send it.
//
//     Frame(1006, 12).put(4, uint8_t(0)).put(8, 100).arrive();
#pragma once

#include <cstring>
#include <string>

#include "Classes/Net/Messages.h"

struct Frame {
    std::string bytes;

    Frame(uint16_t id, size_t length) : bytes(length, '\0') { put(0, uint16_t(length)), put(2, id); }
    template <class T>
    Frame& put(size_t at, T value) {
        std::memcpy(bytes.data() + at, &value, sizeof value);
        return *this;
    }
    Frame& put(size_t at, const char* text) {
        bytes.replace(at, strlen(text), text);
        return *this;
    }
    Message message() const {
        return Message({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    }
    void arrive() const { Messages::dispatch(message()); }
};
