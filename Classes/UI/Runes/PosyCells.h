// Draws a line of a verse or a rune in a cell.
#pragma once

#include <string>

class D_Canvas;
struct T_EquipmentLvlInfo;

// The effect on a new line or rune, and the sound of making it.
constexpr int MadeEffect = 82, WorkSound = 8;

// Returns the path of the picture of a line or rune.
std::string posyPicture(const T_EquipmentLvlInfo& row);
// Fills "ItemImg" (the picture), "PosImg" (the place of a line in its verse), "LvlLabel" and "LvlImg". Null
// shows an empty slot.
void showPosy(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray = false);
