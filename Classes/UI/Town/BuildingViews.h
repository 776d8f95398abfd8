// What the screens about buildings show alike.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

class Building;
class D_Control;
class D_ListBox;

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
Building* walkToNext(int32_t from, const std::function<bool(const Building&)>& fits);
