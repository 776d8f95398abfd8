// Damaged and random messages.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>

#include "Classes/Net/Message.h"
#include "tests/fuzz/Dice.h"

inline MsgHead headOf(const std::string& message) {
    MsgHead head;
    std::memcpy(&head, message.data(), sizeof head);
    return head;
}

// Sets some bytes to values such as 0, 20 or 255, which are valid in some fields and not in others, and cuts
// off about every sixth message. The message keeps its number, and states its new length.
inline std::string damaged(std::string message, Dice& dice) {
    constexpr uint8_t values[] = {0, 1, 2, 3, 4, 5, 10, 15, 20, 50, 84, 127, 128, 200, 254, 255};
    constexpr size_t head = sizeof(MsgHead);
    for (size_t changes = dice(12); changes && message.size() > head; --changes)
        message[head + dice(message.size() - head)] = char(values[dice(std::size(values))]);
    if (!dice(6)) message.resize(head + dice(message.size() - head + 1));
    const auto length = uint16_t(message.size());
    std::memcpy(message.data() + offsetof(MsgHead, length), &length, sizeof length);
    return message;
}

// Returns a message with this number and a random length: zeros, of which `damaged` changes some.
inline std::string madeUp(uint16_t id, Dice& dice) {
    constexpr size_t head = sizeof(MsgHead);
    std::string message(head + dice(MaxMessage - head + 1), '\0');
    std::memcpy(message.data() + offsetof(MsgHead, id), &id, sizeof id);
    return damaged(std::move(message), dice);
}

// Returns a message with this number and a 1 in every fourth byte: most lists in it have one entry.
inline std::string filled(uint16_t id) {
    constexpr size_t head = sizeof(MsgHead), length = 1'000;
    std::string message(length, '\0');
    for (size_t at = head; at < length; at += 4) message[at] = 1;
    const MsgHead begin{uint16_t(length), id};
    std::memcpy(message.data(), &begin, head);
    return message;
}
