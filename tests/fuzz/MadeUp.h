// Damaged and random messages.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>

#include "Classes/Net/Message.h"
#include "tests/fuzz/Dice.h"

// Sets some bytes to values such as 0, 20 or 255, which are valid in some fields and not in others, and cuts
// off about every sixth message.
inline std::string damaged(std::string message, Dice& dice) {
    constexpr uint8_t bytes[] = {0, 1, 2, 3, 4, 5, 10, 15, 20, 50, 84, 127, 128, 200, 254, 255};
    for (size_t changes = dice(12); changes && message.size() > 4; --changes)
        message[4 + dice(message.size() - 4)] = char(bytes[dice(std::size(bytes))]);
    if (!dice(6)) message.resize(4 + dice(message.size() - 3));
    const auto length = uint16_t(message.size());
    std::memcpy(message.data(), &length, sizeof length);
    return message;
}

// Returns a message with this number and a random length: zeros, of which `damaged` changes some.
inline std::string madeUp(uint16_t id, Dice& dice) {
    std::string message(4 + dice(MaxMessage - 3), '\0');
    std::memcpy(message.data() + 2, &id, sizeof id);
    return damaged(std::move(message), dice);
}
