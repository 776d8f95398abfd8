// Lines of the chat that arrive. The screen of the chat shows them; private ones are stored in `Contacts`.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/ChatMessages.h"

namespace Chat {

// Registers a function that gets the lines of the guild's chat, and guilds' calls for members.
void onGuildLine(std::function<void(const MSG_REQUEST_SOCIAL_CHAT&)> listener);

}  // namespace Chat
