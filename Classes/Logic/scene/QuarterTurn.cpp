#include "Classes/Logic/scene/QuarterTurn.h"

#include "Classes/Logic/scene/node/NodeInfo.h"

using engine::Point;

std::vector<QuarterTurn::Lifted> QuarterTurn::lift(NormalMap& map,
                                                   const std::vector<engine::Ptr<INode>>& nodes) {
    std::vector<Lifted> all;
    for (INode* node : nodes)
        all.push_back({.node = engine::Ptr<INode>(node),
                       .record = node->GetData(),
                       .status = node->GetStatus(),
                       .layer = node->layerKind,
                       .cell = map.GetNodeCellPostion(node),
                       .onCells = node->area >= 0});
    for (const Lifted& each : all) map.RemoveNode(each.node);
    return all;
}

bool QuarterTurn::putBack(NormalMap& map, int area, const Lifted& lifted, int turns) {
    const AreaInfo* ground = map.grid().GetAreaInfo(area);
    if (!ground) return false;
    INode* node = lifted.node;
    // After a turn, the first cell of a building is at another one of its corners.
    const int width = lifted.onCells ? node->footprint().baseWidth : 0;
    Point cell = lifted.cell;
    for (int i = 0; i < turns; ++i) cell = {cell.y, float(ground->CellX - width) - cell.x};
    node->setVisible(true);
    node->Replay(lifted.status);
    if (lifted.onCells) return map.AddNodeToCell(area, int(cell.x), int(cell.y), node, lifted.record);
    node->setPosition(map.grid().GetMapPositionByCell(area, int(cell.x), int(cell.y), CellPoint::Centre));
    map.AddNode(node, lifted.record, lifted.layer);
    return true;
}
