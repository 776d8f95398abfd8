#include "Classes/UI/Battle/Loot.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

void showNote(D_Canvas* cell, const char* label, const std::string& note) {
    constexpr float higher = 11;
    cell->SetText(label, note);
    cell->Show(label, !note.empty());
    D_Control* amount = cell->Find("LabelNum");
    amount->setPositionY(float(cell->Height() - amount->Height()) / 2 +
                         (note.empty() ? 0 : uiScaled(higher)));
}

void showNoRoom(D_Canvas* cell, int leftBehind) {
    constexpr uint32_t textNoRoom = 990602;
    showNote(cell, "LabelNoRoom",
             leftBehind > 0 ? engine::formatText(GetTextInfo(textNoRoom), amountText(leftBehind)) : "");
}

void showLoot(D_Canvas* cell, int amount, int leftBehind) {
    cell->setVisible(amount > 0 || leftBehind > 0);
    cell->SetText("LabelNum", amountText(amount));
    showNoRoom(cell, leftBehind);
}
