#include "Classes/Net/NetCenter/RanksMessages.h"

#include <map>

#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/NetHooks.h"

void RequestPlayerRank(int page, RankType type) {
    auto m = request<MSG_REQUEST_RANKINFO>();
    m.user = me();
    m.type = type;
    m.page = page;
    send(m);
}

void Rankings::on(RankType type, Listener listener) {
    static std::map<RankType, Listener> listeners;
    const bool isFirst = listeners.empty();
    listeners[type] = std::move(listener);
    if (!isFirst) return;
    // One handler passes on the pages of all rankings.
    Messages::on<MSG_RESP_RANKINFO>([](auto& m) {
        if (const auto found = listeners.find(m.type); found != listeners.end()) found->second(m);
    });
}
