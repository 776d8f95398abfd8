// What the screens about buildings show alike.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Classes/UI/Base/UpperPart.h"

class Building;
class D_Frame;
class D_ListBox;

// The window about a building is lower when there is nothing below its picture and its values.
class BuildingWindow {
public:
    void attach(D_Frame* window);
    void showBelow(bool shown);  // its "ButtomCanvas"

private:
    D_Frame* m_window = nullptr;
    UpperPart m_upper;
    int m_height = 0;
};

// The building's picture with its shadow, in the middle of a canvas; smaller where it would leave it.
void showBuildingPicture(D_Control* canvas, int baseId, int level, float scale = 0.5f);
// A row of values: what it is, how much, and what comes on top.
void addValueRow(D_ListBox* list, uint32_t caption, const std::string& value, const std::string& more = {});
// The time that is left, by the finest unit that matters.
std::string timeLeft(float seconds);
// A hint beside what it explains.
void popOver(D_Control* hint, const D_Control* what);
// The player's next building for which it holds, and around again; the town turns to it. Null without
// another.
Building* goToNextBuilding(int32_t from, const std::function<bool(const Building&)>& fits);
