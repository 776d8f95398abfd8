// Finds and opens screens and controls by name.
#pragma once

#include <optional>
#include <string>

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

namespace RemoteControl {

// Finds a control by its path. "ItemList.3" is the fourth item of a list, and the path may go on inside it.
// Null if there is no such control.
D_Control* find(D_Canvas* canvas, const std::string& path);
// Returns the middle of a control, such as "BagFrame.ItemList.3", from the top left of the surface; null if
// the control isn't on the screen. "Hand" is where a guide's hand points; without a hand, it is the exit
// after a battle, free ground in a battle, and elsewhere the middle of the window. "Talk" exists only while a
// guide talks and any tap goes on, "Leave" only after a battle.
std::optional<engine::Point> placeOf(const std::string& control);
// Opens a screen by its name in `Screens`; "-" closes every window.
void open(const std::string& screen);
// Whether the town isn't loaded yet.
bool isLoading();
// From now on, no guide or notice opens by itself.
void keepQuiet();

}  // namespace RemoteControl
