// The hub between message numbers and the features that answer them.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Net/Message.h"

namespace Messages {

using Handler = std::function<void(const Message&)>;

// Each feature installs its handlers from its own front door: Messages::on(1347, RespGoblinReceive). That is all
// that makes a message known; a second handler replaces the first, with a log line.
void on(uint16_t id, Handler handler);

// What needs much, pictures above all, asks for it here, and is heard once this says that all has come. The messages
// behind it wait, too, though not for long.
void whenReady(uint16_t id, std::function<bool(const Message&)> ready);
bool isReady(const Message& message);

// Calls the handler of the message's id. False when nobody takes it.
bool dispatch(const Message& message);
// Hears of those; tests have it fail. As long as nobody else does, the log says so once for each.
extern std::function<void(uint16_t id)> unknown;

// For tools that look on: hears every message before its handler does.
extern std::function<void(const Message&)> g_overhears;

// All that are taken.
std::vector<uint16_t> ids();

}  // namespace Messages
