// The hub between message numbers and the features that answer them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Net/Message.h"

namespace Messages {

using Handler = std::function<void(const Message&)>;

// Each feature installs its handlers from its own front door: Messages::on(1347, RespGoblinReceive). Ids that
// the table doesn't know are refused, with a log line; a second handler replaces the first.
void on(uint16_t id, Handler handler);

// Calls the handler of the message's id. False for an id that the table doesn't know; a known id that nobody
// handles yet says so once and counts as handled.
bool dispatch(const Message& message);

// For tools that look on: hears every message before its handler does.
extern std::function<void(const Message&)> g_overhears;

// All that servers send.
std::vector<uint16_t> ids();
// What nobody handles yet, as "1347 RespGoblinReceive".
std::vector<std::string> missing();

}  // namespace Messages
