// Draws a line of a verse or a rune in a cell.
#pragma once

#include <string>

class D_Canvas;
struct T_EquipmentLvlInfo;

// The effect on a new line or rune, and the sound of making it.
constexpr int MadeEffect = 82, WorkSound = 8;

std::string posyPicture(const T_EquipmentLvlInfo& row);
// Fills "ItemImg", "PosImg", "LvlLabel" and "LvlImg"; null shows an empty slot.
void showPosy(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray = false);
