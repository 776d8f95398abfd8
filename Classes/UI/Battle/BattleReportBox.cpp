// Arranges the battle report: a box as high as its contents, below the ribbon and between the lists of the
// fallen units.
#include <algorithm>
#include <array>

#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

// Returns the cells of all resources that were won or lost, and hides the others.
std::vector<D_Control*> BattleReportFrame::resources() {
    // Y position of an amount with a note below it, and of one without.
    constexpr float noted = 32, alone = 20;
    std::vector<D_Control*> shown;
    for (const char* name : {"CanvasMoney", "CanvasCrystal", "CanvasExp", "CanvasHonor", "CanvasFound",
                             "CanvasHeroClip", "CanvasIntegra"}) {
        auto* canvas = get<D_Canvas>(formatText("CanvasCenter.CanvasRes.%s", name));
        const std::string amount = canvas->Find<D_Label>("LabelNum")->GetText();
        const bool saysMore =
            std::ranges::any_of(std::array{"LabelNumAdd", "LabelNoRoom"}, [=](const char* label) {
                return canvas->Find(label)->isVisible() && !canvas->Find<D_Label>(label)->GetText().empty();
            });
        canvas->Find("LabelNum")->setPositionY(uiScaled(saysMore ? noted : alone));
        if (amount.find_first_of("123456789") == amount.npos && !saysMore) canvas->setVisible(false);
        if (canvas->isVisible()) shown.push_back(canvas);
    }
    return shown;
}

// Places the cells side by side, at most `inRow` in a row, and makes them as large as fits.
void BattleReportFrame::arrangeResources() {
    constexpr float starsAndShare = 88, largest = 1.15f, gap = 8, margin = 12;
    constexpr size_t inRow = 4;
    const D_Control* area = get("CanvasCenter.CanvasRes");
    const std::vector<D_Control*> shown = resources();
    const bool lost = get("CanvasCenter.Unwon")->isVisible();
    const float room = float(area->Height()) - (lost ? uiScaled(starsAndShare) : 0);
    Size card = get("CanvasCenter.CanvasRes.CanvasMoney")->getContentSize();
    card.width += uiScaled(gap), card.height += uiScaled(gap);
    const size_t count = std::max<size_t>(1, shown.size()), rows = (count + inRow - 1) / inRow,
                 columns = (count + rows - 1) / rows;
    const float scale =
        std::min({largest, (float(area->Width()) - 2 * uiScaled(margin)) / (card.width * float(columns)),
                  room / (card.height * float(rows))});
    const float width = card.width * scale, height = card.height * scale;
    fitBox(room - height * float(rows));
    for (size_t i = 0; i < shown.size(); ++i) {
        const Size size = shown[i]->getContentSize();
        const size_t row = i / columns, here = std::min(columns, shown.size() - row * columns);
        const float fromMiddle = (float(i % columns) - float(here - 1) / 2) * width;
        // Cells are scaled around their middle, so their positions are those of the middle, too.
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
    constexpr float inside = 8;
    for (auto [label, canvas] :
         {std::pair("LabelMoneyAdd", "CanvasMoney"), {"LabelCrystalAdd", "CanvasCrystal"}}) {
        const D_Control* cell = get(formatText("CanvasCenter.CanvasRes.%s", canvas));
        D_Control* more = get(formatText("CanvasCenter.CanvasRes.%s", label));
        const Size size = cell->getContentSize();
        const float middle = cell->getPositionX() + size.width / 2,
                    half = size.width * scale / 2 - uiScaled(inside);
        more->setPosition(
            IsArial() ? middle - half : middle + half - float(more->Width()),
            cell->getPositionY() + size.height * (1 + scale) / 2 - uiScaled(inside) - float(more->Height()));
    }
}

// Makes the box lower by `spare`, and moves the ribbon down with its upper edge. `lift` moves everything up.
void BattleReportFrame::fitBox(float spare, float lift) {
    constexpr float boxFoot = 130, listFoot = 18, ribbonTop = 20, exitFoot = 40;
    D_Control *box = get("CanvasCenter"), *ground = get("CanvasCenter.Ground"),
              *ribbon = get("CanvasWinFlag");
    box->setPositionY(uiScaled(boxFoot) - spare + lift);
    ribbon->setPositionY(float(layout()->GetRoot()->Height() - ribbon->Height()) - uiScaled(ribbonTop) -
                         spare + lift);
    ground->setContentSize({float(box->Width()), float(box->Height()) - spare});
    ground->setPositionY(spare);
    get("CanvasCenter.CanvasRes")->setPositionY(uiScaled(listFoot) + spare);
    for (const char* exit : exits) get(exit)->setPositionY(uiScaled(exitFoot) + lift);
    get("HeroAddExpBtnCanvs")->setPositionY(uiScaled(exitFoot) + lift);
}

// For battles that bring nothing: makes the box only `height` high, and centres it on the screen.
void BattleReportFrame::fitLines(float height) {
    const float spare = float(get("CanvasCenter")->Height()) - uiScaled(height);
    fitBox(spare, spare / 2);
}

// Moves the report up from below after `after` seconds, when the player has seen the winners cheer. Not
// called during guides, which point at the report at once.
void BattleReportFrame::slideIn(float after) {
    constexpr float seconds = 0.35f;
    D_Canvas* all = layout()->GetRoot();
    const float x = all->getPositionX();
    all->setPositionY(-all->getContentSize().height);
    all->run(Sequence::create({Delay::create(after), Call::create(bind(all, [all] { all->markAsNew(); })),
                               SineOut::create(MoveTo::create(seconds, Point{x, 0}))}));
    // The dark background fades in. It is so high that it covers the screen during the whole movement.
    auto* night = get<D_Image>("Night");
    night->setOpacity(0);
    night->run(Sequence::create({Delay::create(after), FadeIn::create(seconds)}));
}
