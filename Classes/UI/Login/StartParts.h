// What the screens before the main city have in common: the way to the support, and the client's version.
#pragma once

#include <functional>
#include <string>

class BaseFrame;
class D_Canvas;

// Live chat for those who speak its languages, the bug report for everybody else.
void openSupport();
// Names the button, which stands on "ChatCanvas" in all of these layouts.
void labelSupport(D_Canvas* canvas);
std::string versionLine();
// The game's name, which other languages have their own picture of.
std::string logo();
// All languages but the present one, in the list of "base/languages.xml" on a canvas of the screen. A tap
// changes to another one, after the list has been put away.
void listLanguages(BaseFrame* screen, D_Canvas* canvas, std::function<void()> putAway);
