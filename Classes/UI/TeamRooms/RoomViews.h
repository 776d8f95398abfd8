// What both kinds of rooms show alike.
#pragma once

#include <string>

class D_Canvas;

namespace RoomViews {

// The seconds until it begins, large in "LabelTime".
void showCountdown(D_Canvas* canvas, bool counts, int seconds);
// On the button that calls the guild, which has to pause in between.
std::string guildLabel(int wait);
// A room talks; whoever leaves it finds the chat where it was.
void openChat();
void closeChat();

}  // namespace RoomViews
