/*
 * Fills the cells of a line-up and draws the figures that stand in them. `showGuard` resets a cell
 * and leaves the drawing to `showFigure`. That function only adds a figure, so whoever draws into
 * the same control again must empty it first, as `showGuard` does.
 */
#include "Classes/UI/SandTable/GuardCell.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"

void showGuard(D_Canvas* cell, int hero, int level) {
    cell->Show("SelectImg", false);
    cell->Show("LvlLabel", hero != 0);
    cell->SetText("LvlLabel", levelTextApart(level));
    cell->Find("ImgHero")->removeChildren();
    showFigure(cell->Find("ImgHero"), hero);
}

void showFigure(D_Control* stand, int hero, float size, engine::Point beside) {
    int level = 1;  // level of the figure; `GetRealHoroId` may change it
    // With `hero` 0, `node` and `figure` stay empty, so an empty cell ends at the return below
    // with nothing added.
    const int node = hero ? ActionPlayer::GetRealHoroId(hero, level) : 0;
    engine::Node* figure = node ? ActionPlayer::GetInstance()->GetNodeWithShadow(node, level) : nullptr;
    if (!figure) return;
    for (engine::Node* part : figure->children())
        if (auto* body = dynamic_cast<INode*>(part)) body->Play(ActionStand);  // the other part is the shadow
    figure->setScale(figure->getScale() * size * D_UI::Instance()->GetScale());
    constexpr int inFront = 11;
    const engine::Size place = stand->getContentSize();
    figure->setPosition(engine::Point{place.width / 2, place.height / 2} + beside);
    stand->engine::Node::addChild(figure, inFront);
}
