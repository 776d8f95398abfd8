// The game as touch scripts know it: its screens and controls by their names, and nobody who interrupts.
#pragma once

#include <optional>
#include <string>

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

namespace RemoteControl {

// "ItemList.3" is the fourth item of a list, and the path may go on behind it. Null for what isn't there.
D_Control* find(D_Canvas* canvas, const std::string& path);
// The middle of a control, from the top left of the surface: "BagFrame.ItemList.3". Nothing for what isn't there
// to be touched. "Hand" is where a guide's hand points, or the middle of the window while he only talks; in a fight
// without a guide it is free ground, and then the way home. "Talk" is there only while a guide talks and any tap goes
// on, "Leave" only after a battle.
std::optional<engine::Point> placeOf(const std::string& control);
// By its name, as Screens knows it; "-" closes every window.
void open(const std::string& screen);
// Until the player has come home.
bool isLoading();
// Neither guides nor notices come by themselves any more.
void keepQuiet();

}  // namespace RemoteControl
