// Passes messages 1121 to the screen of the chat. Private ones are in `Contacts`.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/ChatMessages.h"

namespace Chat {

// Sets the function that gets messages 1121 that aren't private: lines of the guild's chat, and guilds' calls
// for members.
void onGuildLine(std::function<void(const MSG_REQUEST_SOCIAL_CHAT&)> said);

}  // namespace Chat
