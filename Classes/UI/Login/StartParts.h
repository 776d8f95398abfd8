// What the screens before the town share with the settings window: the support button, the client's version,
// and the list of languages.
#pragma once

#include <functional>
#include <string>

class BaseFrame;
class D_Canvas;

// Opens the live chat if it supports the player's language, else the bug report.
void openSupport();
// Sets text and picture of the support button: "ChatCanvas" in the layouts of the screens before the town.
void labelSupport(D_Canvas* canvas);
std::string versionLine();  // "Version 1.2.3"
// Returns the path of the picture with the game's name, in the player's language.
std::string logo();
// Lists all languages except the current one, in "base/languages.xml" on a canvas of the screen. After a tap
// it calls `putAway`, and changes the language.
void listLanguages(BaseFrame* screen, D_Canvas* canvas, std::function<void()> putAway);
