#include "Classes/Logic/scene/WallLineTool.h"

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"

using engine::Point;

namespace {

// The arrows around a piece, each with its node and its direction on the screen.
struct Arrow {
    int node, x, y;
};
constexpr Arrow arrows[] = {{30133, -1, 1}, {30134, 1, 1}, {30135, -1, -1}, {30136, 1, -1}};
constexpr float ArrowDistance = 1.5f;  // distance of the arrows from the piece, in cells

}  // namespace

void WallLineTool::ShowWallButton(INode* wall) {
    HideWallButton();
    const Building* building = Building::of(wall);
    const AreaInfo* area = m_scene.map()->grid().GetAreaInfo(MainArea);
    if (!building || !building->isA(HouseKind::HedgeWall) || !area) return;
    m_kind = building->GetBaseID();
    m_level = building->GetLvl();
    if (m_store.storedWalls(m_kind, m_level).empty()) return;
    m_scene.map()->HideArrowTip();
    m_column = wall->column;
    m_row = wall->row;
    m_middle = m_scene.map()->grid().GetMapPositionByCell(MainArea, m_column, m_row, CellPoint::TopCorner);
    m_middle.y -= area->CellHeight;
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        auto& arrow = m_arrows[i];
        if (!arrow) arrow = NodeManager::GetInstance()->GetNode(arrows[i].node);
        arrow->Play(0);
        arrow->setPosition(m_middle + Point{ArrowDistance * area->CellWidth * float(arrows[i].x),
                                            ArrowDistance * area->CellHeight * float(arrows[i].y)});
        m_scene.map()->AddNode(arrow, nullptr, LayerTop);
    }
}

void WallLineTool::HideWallButton() {
    for (INode* arrow : m_arrows)
        if (arrow && arrow->getParent()) m_scene.map()->RemoveNode(arrow);
}

void WallLineTool::OnTouchDown(int x, int y) {
    const Point at{float(x), float(y)};
    for (INode* arrow : m_arrows) {
        if (!arrow || !arrow->getParent() || !NormalMap::NodeTouched(arrow, at)) continue;
        HideWallButton();
        m_scene.map()->SetOffsetStatus(true);
        m_dragging = true;
        return;
    }
}

// Builds the line towards the finger: the quarter in which the finger is decides the direction.
void WallLineTool::OnTouchMove(int x, int y) {
    if (!m_dragging) return;
    HideTestWall();
    MapGrid& grid = m_scene.map()->grid();
    int area = MainArea;
    constexpr bool clamp = true;  // for a point beside the area, `cell` is the nearest cell, negated
    const Point cell = grid.GetCellPosition(x, y, &area, clamp);
    const bool right = float(x) > m_middle.x, above = float(y) > m_middle.y;
    const bool alongColumns = right != above;
    const int way = above ? -1 : 1;  // -1: the line goes to lower columns or rows; 1: to higher ones
    const int reach = alongColumns ? std::abs(int(cell.x)) - m_column : std::abs(int(cell.y)) - m_row;
    const std::vector<Building*> stock = m_store.storedWalls(m_kind, m_level);
    for (int i = 1; i <= way * reach / WallNode::Pitch && m_laid.size() < stock.size(); ++i) {
        Building* wall = stock[m_laid.size()];
        const int along = way * i * WallNode::Pitch;
        wall->SetPos(uint16_t(m_column + (alongColumns ? along : 0)),
                     uint16_t(m_row + (alongColumns ? 0 : along)));
        // Not `SelfScene::AddBuilding`, which would list the wall as misplaced. Here it will be tried on the
        // next cell.
        if (m_scene.BaseScene::AddBuilding(wall)) m_laid.push_back(wall);
    }
}

void WallLineTool::HideTestWall() {
    for (Building* wall : std::exchange(m_laid, {})) {
        m_scene.RemoveDefenseInfo(wall->GetNode(), wall);
        m_scene.map()->RemoveNode(wall->GetNode());
    }
}

void WallLineTool::OnTouchUp() {
    if (!std::exchange(m_dragging, false)) return;
    m_scene.map()->SetOffsetStatus(false);
    const std::vector<Building*> laid = std::exchange(m_laid, {});
    if (laid.empty()) return;
    m_store.wallsLaid(laid);
    ShowWallButton(laid.back()->GetNode());
}
