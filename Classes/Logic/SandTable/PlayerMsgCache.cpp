#include "Classes/Logic/SandTable/PlayerMsgCache.h"

#include "Classes/Net/Messages.h"

void PlayerMsgCache::on(uint16_t id, Keeps keeps, std::function<bool()> isPossible, Handler handler,
                        Handler arrives) {
    m_handlers[id] = handler;
    Messages::on(id, [this, id, keeps, isPossible = std::move(isPossible), handler = std::move(handler),
                      arrives = std::move(arrives)](const Message& message) {
        if (arrives) arrives(message);
        if (keeps == Last) std::erase_if(m_waiting, [id](const Message& old) { return old.id() == id; });
        if (isPossible()) return handler(message);
        m_waiting.push_back(message);
    });
}

void PlayerMsgCache::ProcessMsg() {
    if (m_waiting.empty()) return;
    const Message message = m_waiting.front();
    m_waiting.pop_front();
    m_handlers[message.id()](message);
}
