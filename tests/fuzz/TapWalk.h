// Opens a screen, finds what can be tapped on it, and taps.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace taps {

// Closes all windows and opens this one, with sample data if it needs some. False if it hasn't opened.
bool openScreen(const std::string& name);
// Returns the paths of all buttons. Of equal rows only the first three with a button count, since a button
// may be missing in some: only completed tasks have a reward.
std::vector<std::string> buttonsOf(const std::string& screen);

// Taps several buttons one after the other, such as "CanvasTab_2 > BuyBtn". After each it presses OK in an
// alert or a payment window. ":room" opens the state "room" of the screen, which `lost::moments` lists, and
// "InviteFrame/Ok" is a button of another window.
constexpr std::string_view Then = " > ";
void tapButton(const std::string& screen, const std::string& path);

}  // namespace taps
