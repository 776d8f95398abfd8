// What is said in public: the screen that shows it listens here.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/ChatMessages.h"

namespace Chat {

// A line of the guild, or a guild's call for members.
void onGuildLine(std::function<void(const MSG_REQUEST_SOCIAL_CHAT&)> said);

}  // namespace Chat
