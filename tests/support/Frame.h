// Messages in the form in which they are sent, of any length.
//
//     Frame(1006, 12).put(4, uint8_t(0)).put(8, 100).arrive();
#pragma once

#include <cstddef>
#include <cstring>
#include <string>

#include "Classes/Net/Messages.h"

// `bytes`: the whole message, with its head.
inline Message messageOf(const std::string& bytes) {
    return Message({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

// A message with some values in it, as a server might send it. The other bytes are 0.
struct Frame {
    std::string bytes;

    // `length`: the length of the whole message.
    Frame(uint16_t id, size_t length) : bytes(length, '\0') {
        put(offsetof(MsgHead, length), uint16_t(length));
        put(offsetof(MsgHead, id), id);
    }
    // These two functions write a value at an offset from the start of the message, where the value has to
    // fit. A text gets no closing zero.
    template <class T>
    Frame& put(size_t at, T value) {
        std::memcpy(bytes.data() + at, &value, sizeof value);
        return *this;
    }
    Frame& put(size_t at, const char* text) {
        bytes.replace(at, std::strlen(text), text);
        return *this;
    }
    Message message() const { return messageOf(bytes); }
    void arrive() const { Messages::dispatch(message()); }  // lets the game handle it
};
