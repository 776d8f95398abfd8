/*
 * Places buildings on an editable map, at a given or a searched cell, and reports their cells.
 */
#include "Classes/Logic/scene/WorldBossOneScene.h"

#include "Classes/Logic/scene/SceneHub.h"

WorldBossOneScene::WorldBossOneScene() : EditScene(*SceneHub::get().worldBoss) {}

void WorldBossOneScene::SetMap(engine::Ptr<NormalMap> ground) {
    EditScene::SetMap(std::move(ground));
    showMiddle(2.5f);
}

bool WorldBossOneScene::AddBuilding(Building* building, bool select, int column, int row) {
    // With a negative column `row` is ignored; a negative x then means that no place was found.
    const engine::Point place =
        column < 0 ? FindCellPos(building->GetBaseID()) : engine::Point{float(column), float(row)};
    if (place.x < 0) return false;
    building->SetPos(uint16_t(place.x), uint16_t(place.y));
    // This overload reads the cell from the building's record, so `SetPos` must come first.
    if (!AddBuilding(building)) return false;
    if (!select) return true;
    PlayUpdateAction(building->GetNode());
    MoveNode(building->GetNode());
    return true;
}

std::map<Building*, engine::Point> WorldBossOneScene::GetAllBuilding() {
    // Must precede the reading of cells, which a running drag could still change.
    NodeMoveEnd();
    return buildingCells();
}
