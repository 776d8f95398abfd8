// Arranges the battle report: a box as high as its contents, below the ribbon and between the lists of the
// fallen units.
#include <algorithm>
#include <array>

#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

// Hides the cells of resources that were neither won nor lost. Returns those that are visible.
std::vector<D_Control*> BattleReportFrame::hideEmptyCells() {
    // Y position of an amount with a note below it, and of one without.
    constexpr float withNote = 32, alone = 20;
    std::vector<D_Control*> shown;
    for (const char* name : {"CanvasMoney", "CanvasCrystal", "CanvasExp", "CanvasHonor", "CanvasFound",
                             "CanvasHeroClip", "CanvasIntegra"}) {
        auto* cell = get<D_Canvas>(Cells + name);
        const bool hasNote =
            std::ranges::any_of(std::array{"LabelNumAdd", "LabelNoRoom"}, [=](const char* label) {
                return cell->Find(label)->isVisible() && !cell->Find<D_Label>(label)->GetText().empty();
            });
        auto* amount = cell->Find<D_Label>("LabelNum");
        amount->setPositionY(uiScaled(hasNote ? withNote : alone));
        const bool isZero = amount->GetText().find_first_of("123456789") == std::string::npos;
        if (isZero && !hasNote) cell->setVisible(false);
        if (cell->isVisible()) shown.push_back(cell);
    }
    return shown;
}

// Places the cells side by side, at most `inRow` in a row, and makes them as large as fits.
void BattleReportFrame::arrangeResources() {
    // `starsAndDamage`: the height of the grey stars and the damage, which are over the cells after a defeat.
    constexpr float starsAndDamage = 88, largestScale = 1.15f, gap = 8, margin = 12;
    constexpr size_t inRow = 4;
    const D_Control* area = get("CanvasCenter.CanvasRes");
    const std::vector<D_Control*> shown = hideEmptyCells();
    const bool lost = get("CanvasCenter.Unwon")->isVisible();
    const float roomHeight = float(area->Height()) - (lost ? uiScaled(starsAndDamage) : 0),
                roomWidth = float(area->Width()) - 2 * uiScaled(margin);
    Size cell = get(Cells + "CanvasMoney")->getContentSize();  // all cells have the same size
    cell.width += uiScaled(gap), cell.height += uiScaled(gap);
    // As few rows as possible, filled evenly.
    const size_t count = std::max<size_t>(1, shown.size()), rows = (count + inRow - 1) / inRow,
                 columns = (count + rows - 1) / rows;
    const float scale = std::min(
        {largestScale, roomWidth / (cell.width * float(columns)), roomHeight / (cell.height * float(rows))});
    const float width = cell.width * scale, height = cell.height * scale;
    fitBox(roomHeight - height * float(rows));
    for (size_t i = 0; i < shown.size(); ++i) {
        const Size size = shown[i]->getContentSize();
        const size_t row = i / columns, inThisRow = std::min(columns, shown.size() - row * columns);
        const float fromMiddle = (float(i % columns) - float(inThisRow - 1) / 2) * width;
        // Since cells are scaled around their middle, their positions depend on their unscaled size.
        shown[i]->setScale(scale);
        shown[i]->setPosition(
            float(area->Width()) / 2 + (IsArial() ? -fromMiddle : fromMiddle) - size.width / 2,
            height * (float(rows - row) - 0.5f) - size.height / 2);
    }
    placeAdditions(scale);
}

// Places the amounts that pets and the guild's buffs have added at the corner of the cell to which they
// belong.
void BattleReportFrame::placeAdditions(float scale) {
    constexpr float fromEdge = 8;
    for (auto [label, canvas] :
         {std::pair("LabelMoneyAdd", "CanvasMoney"), {"LabelCrystalAdd", "CanvasCrystal"}}) {
        const D_Control* cell = get(Cells + canvas);
        D_Control* addition = get(Cells + label);
        const Size size = cell->getContentSize();
        const float middle = cell->getPositionX() + size.width / 2,
                    toCorner = size.width * scale / 2 - uiScaled(fromEdge),
                    top = cell->getPositionY() + size.height * (1 + scale) / 2;
        addition->setPosition(IsArial() ? middle - toCorner : middle + toCorner - float(addition->Width()),
                              top - uiScaled(fromEdge) - float(addition->Height()));
    }
}

// Makes the box lower by `spare`, and moves the ribbon down with its upper edge. `lift` moves everything up.
void BattleReportFrame::fitBox(float spare, float lift) {
    // The positions in the layout, where the box has its full height.
    constexpr float boxY = 130, cellsY = 18, ribbonTop = 20, exitY = 40;
    D_Control *box = get("CanvasCenter"), *ground = get("CanvasCenter.Ground"),
              *ribbon = get("CanvasWinFlag");
    box->setPositionY(uiScaled(boxY) - spare + lift);
    ribbon->setPositionY(float(layout()->GetRoot()->Height() - ribbon->Height()) - uiScaled(ribbonTop) -
                         spare + lift);
    ground->setContentSize({float(box->Width()), float(box->Height()) - spare});
    ground->setPositionY(spare);
    get("CanvasCenter.CanvasRes")->setPositionY(uiScaled(cellsY) + spare);
    for (const char* exit : exits) get(exit)->setPositionY(uiScaled(exitY) + lift);
    get("HeroAddExpBtnCanvs")->setPositionY(uiScaled(exitY) + lift);
}

// For battles that bring nothing: makes the box only `height` high, and centres it on the screen.
void BattleReportFrame::fitLines(float height) {
    const float spare = float(get("CanvasCenter")->Height()) - uiScaled(height);
    fitBox(spare, spare / 2);
}
