#include "Classes/UI/Runes/PosyCells.h"

#include "Classes/Data/Gear.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

std::string posyPicture(const T_EquipmentLvlInfo& row) { return formatText("icon/Posy/%d.png", row.Icon); }

void showPosy(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray) {
    cell->SetPicture("ItemImg", row ? posyPicture(*row) : "ui/res/hero/posy_item_ept.png");
    cell->Find<D_Image>("ItemImg")->SetGray(gray);
    const bool isLine = row && row->Position;
    cell->Show("PosImg", isLine);
    if (isLine) cell->SetPicture("PosImg", formatText("ui/res/hero/posy_pos_%d.png", int(row->Position)));
    cell->Show("LvlImg", row);
    cell->SetText("LvlLabel", row ? std::to_string(row->Lvl) : "");
}
