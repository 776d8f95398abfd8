// One line of a verse, or a rune, in a cell.
#pragma once

#include <string>

class D_Canvas;
struct T_EquipmentLvlInfo;

// Something has been made: how it shines, and how that sounds.
constexpr int MadeEffect = 82, WorkSound = 8;

std::string posyPicture(const T_EquipmentLvlInfo& row);
// "ItemImg", "PosImg", "LvlLabel" and "LvlImg"; null shows an empty place.
void showPosy(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray = false);
