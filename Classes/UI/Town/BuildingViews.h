// What the windows of buildings have in common. Other screens use some of it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Classes/UI/Base/UpperPart.h"

class Building;
class D_Frame;
class D_ListBox;

// A window of a building. It is lower if there is nothing below the picture and the values.
class BuildingWindow {
public:
    void attach(D_Frame* window);
    void showBelow(bool shown);  // shows or hides "ButtomCanvas"

private:
    D_Frame* m_window = nullptr;
    UpperPart m_upper;
    int m_height = 0;
};

// Shows a building with its shadow in the middle of a canvas, smaller than `scale` if it doesn't fit. With a
// skin, `level` is the `pictureLevel`.
void showBuildingPicture(D_Control* canvas, int baseId, int level, float scale = 0.5f);
// Adds a row with the name of a value, the value, and `more`: what bonuses or the next level add.
void addValueRow(D_ListBox* list, uint32_t caption, const std::string& value, const std::string& more = {});
// Returns the time that is left as a text.
std::string timeLeft(float seconds);
// Shows a hint at the control that it explains.
void popOver(D_Control* hint, const D_Control* what);
// Moves the camera to the player's next building after `from` (an id) for which `fits` is true, and returns
// it; null if there is no other. After the last building, begins again with the first.
Building* goToNextBuilding(int32_t from, const std::function<bool(const Building&)>& fits);
