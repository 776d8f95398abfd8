#include "Classes/Net/Messages.h"

#include <map>
#include <set>

#include "Classes/Net/Changes.h"
#include "engine/base/Log.h"

namespace {
std::map<uint16_t, Messages::Handler>& handlers() {
    static std::map<uint16_t, Messages::Handler> all;
    return all;
}
// The functions that were passed to `whenReady`, by message number.
std::map<uint16_t, std::function<bool(const Message&)>>& preparations() {
    static std::map<uint16_t, std::function<bool(const Message&)>> all;
    return all;
}
}  // namespace

namespace Messages {

void on(uint16_t id, Handler handler) {
    // A second handler replaces the first, which is probably a mistake.
    if (!handlers().insert_or_assign(id, std::move(handler)).second)
        engine::log("messages: %d has two handlers", id);
}

void on(uint16_t id, std::function<void()> handler) {
    on(id, Handler([handler = std::move(handler)](const Message&) { handler(); }));
}

void on(uint16_t id, std::nullptr_t) { handlers().erase(id); }

void whenReady(uint16_t id, std::function<bool(const Message&)> ready) {
    if (!ready) return void(preparations().erase(id));
    preparations()[id] = std::move(ready);
}

bool isReady(const Message& message) {
    const auto preparation = preparations().find(message.id());
    return preparation == preparations().end() || preparation->second(message);
}

std::function<void(const Message&)> g_beforeHandler;

bool dispatch(const Message& message) {
    if (g_beforeHandler) g_beforeHandler(message);
    const uint16_t id = message.id();
    const auto found = handlers().find(id);
    if (found == handlers().end()) {
        unknown(id);
        return false;
    }
    // A copy, since the handler may install another one.
    handleAnswer(id, [&, handler = found->second] { handler(message); });
    return true;
}

std::vector<uint16_t> ids() {
    std::vector<uint16_t> all;
    for (const auto& [id, handler] : handlers()) all.push_back(id);
    return all;
}

std::function<void(uint16_t)> unknown = [](uint16_t id) {
    static std::set<uint16_t> said;
    if (said.insert(id).second) engine::log("messages: nobody takes %d", id);
};

}  // namespace Messages
