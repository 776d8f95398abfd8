// What both kinds of rooms show alike.
#pragma once

#include <string>

class D_Canvas;
struct ReadyCountdown;

namespace RoomViews {

// The seconds until it begins, large in "LabelTime".
void showCountdown(D_Canvas* canvas, bool counts, int seconds);
// Who leads invites and begins. The guild can be called again after guildWait seconds. The others read for whose word
// they wait.
void showButtons(D_Canvas* buttons, bool leads, const std::string& host, bool full,
                 const ReadyCountdown& countdown, int guildWait);
// A room talks; whoever leaves it finds the chat where it was.
void openChat();
void closeChat();

}  // namespace RoomViews
