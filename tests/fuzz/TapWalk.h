// Opens a screen, finds what can be tapped on it, and taps.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace taps {

bool openScreen(const std::string& name);
// Each button of a row in three of those that have it: only a task that is done has a reward.
std::vector<std::string> buttonsOf(const std::string& screen);

// One after the other, and says yes to whatever is asked then: "CanvasTab_2 > BuyBtn". What has to be so first
// stands among them with a colon, ":room", and a button of another window behind that one's name, "InviteFrame/Ok".
constexpr std::string_view Then = " > ";
void tapButton(const std::string& screen, const std::string& path);

}  // namespace taps
