#include "Classes/UI/Battle/Loot.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

void showNote(D_Canvas* cell, const char* label, const std::string& note) {
    cell->SetText(label, note);
    cell->Show(label, !note.empty());
}

void showNoRoom(D_Canvas* cell, int leftBehind) {
    constexpr uint32_t textNoRoom = 990602;
    showNote(cell, "LabelNoRoom",
             leftBehind > 0 ? engine::formatText(GetTextInfo(textNoRoom), amountText(leftBehind)) : "");
}

void showLoot(D_Canvas* cell, int amount, int leftBehind) {
    constexpr float alone = 14, withNote = 25;  // Y position of the amount
    cell->setVisible(amount > 0 || leftBehind > 0);
    cell->SetText("LabelNum", amountText(amount));
    cell->Find("LabelNum")->setPositionY(uiScaled(leftBehind > 0 ? withNote : alone));
    showNoRoom(cell, leftBehind);
}
