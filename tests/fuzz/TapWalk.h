// Opens screens, finds what can be tapped on them, and taps.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/sheet/Samples.h"

class D_Canvas;

namespace taps {

// Opens a screen, with sample data if it needs some.
void showScreen(const std::string& name);
// Opens the page with this name, which `pages` lists for the screen.
void openPage(const Pages& pages, const std::string& screen, const std::string& name);
// Closes all windows, and opens this one like `showScreen`. False if it hasn't opened.
bool openScreen(const std::string& name);
// Returns the paths of all buttons. Of equal rows only the first three with a button count, since a button
// may be missing in some: only completed tasks have a reward.
std::vector<std::string> buttonsOf(const std::string& screen);

// Taps one control, unless it is missing, hidden or disabled. `path` begins in `canvas`.
void tapIfPossible(D_Canvas* canvas, const std::string& path);

// Taps several buttons one after the other, such as "CanvasTab_2 > BuyBtn". After each it presses OK in an
// alert or a payment window. ":room" opens the state "room" of the screen, which `lost::moments` lists, and
// "InviteFrame/Ok" is a button of another window. Types something into fields that are empty.
constexpr std::string_view Then = " > ";
void tapButton(const std::string& screen, const std::string& path);

}  // namespace taps
