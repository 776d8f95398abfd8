// The public chat. Its screen listens here.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/ChatMessages.h"

namespace Chat {

// Sets the function that is called for each public chat message, including a guild's calls for members.
void onGuildLine(std::function<void(const MSG_REQUEST_SOCIAL_CHAT&)> said);

}  // namespace Chat
