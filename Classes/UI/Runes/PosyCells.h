// One line of a verse, or a rune, in a cell.
#pragma once

#include <string>

class D_Canvas;
struct T_EquipmentLvlInfo;

std::string posyPicture(const T_EquipmentLvlInfo& row);
// "ItemImg", "PosImg", "LvlLabel" and "LvlImg"; null shows an empty place.
void showPosy(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray = false);
