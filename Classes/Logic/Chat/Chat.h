// The chat, except private messages. Its screen listens here.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/ChatMessages.h"

namespace Chat {

// Sets the function that is called for each chat message that isn't private: to all players, the guild or a
// team, including a guild's calls for members.
void onGuildLine(std::function<void(const MSG_REQUEST_SOCIAL_CHAT&)> said);

}  // namespace Chat
