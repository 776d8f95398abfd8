// Stores messages that arrive while their owner is busy. When he is free again, he handles them in the same
// order by `ProcessMsg`.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>

#include "Classes/Net/Messages.h"

class PlayerMsgCache {
public:
    // `Last` is for messages that always contain everything: only the last one has to wait.
    enum Keeps { Last, All };
    template <KnowsNumber Record>
    using Reads = std::function<void(const Record&)>;

    // Handles messages of this type by `read`: at once if `isPossible`, else later from `ProcessMsg`. A
    // message that is possible at once doesn't wait for those that arrived before it. `arrives` is always
    // called at once, for example to start a countdown.
    //
    //     m_cache.on<MSG_RESP_SP_INFO>(PlayerMsgCache::Last, isFree, [this](auto& info) { … });
    template <KnowsNumber Record>
    void on(Keeps keeps, std::function<bool()> isPossible, Reads<Record> read, Reads<Record> arrives = {}) {
        Messages::on<Record>([=, this](const Record& record) {
            if (arrives) arrives(record);
            if (keeps == Last)
                std::erase_if(m_waiting, [](const Waiting& old) { return old.number == numberOf<Record>; });
            if (isPossible()) return read(record);
            m_waiting.push_back({numberOf<Record>, [=] { read(record); }});
        });
    }
    // Handles the first message that waits, whether it is possible or not.
    void ProcessMsg() {
        if (m_waiting.empty()) return;
        const Waiting first = std::move(m_waiting.front());
        m_waiting.pop_front();
        first.read();
    }
    bool IsEmpty() const { return m_waiting.empty(); }
    void Clear() { m_waiting.clear(); }

private:
    struct Waiting {
        uint16_t number;
        std::function<void()> read;
    };
    std::deque<Waiting> m_waiting;
};
