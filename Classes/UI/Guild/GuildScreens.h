// The front door of the screens of guilds.
#pragma once

#include <cstdint>
#include <functional>

class Message;

// Others who ask for lists of guilds (2242, 2312) or of members (2209) hear the answers, too: the ranking,
// the chat, and whoever looks for company.
void hearGuildList(uint16_t id, std::function<void(const Message&)> heard);

void InstallGuildScreens();
