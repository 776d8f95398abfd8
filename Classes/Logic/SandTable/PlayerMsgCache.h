// Answers that come while their owner is busy. They wait, and are read in their order once he isn't.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>

#include "Classes/Net/Message.h"

class PlayerMsgCache {
public:
    using Handler = std::function<void(const Message&)>;
    // Of records that tell everything anew only the last one has to wait.
    enum Keeps { Last, All };

    // What arrives under this number is read at once while that is possible. Times run on meanwhile: whoever
    // counts one down reads it as it arrives.
    void on(uint16_t id, Keeps keeps, std::function<bool()> isPossible, Handler handler,
            Handler arrives = {});
    // Reads the first one that waits.
    void ProcessMsg();
    bool IsEmpty() const { return m_waiting.empty(); }
    void Clear() { m_waiting.clear(); }

private:
    std::map<uint16_t, Handler> m_handlers;
    std::deque<Message> m_waiting;
};
