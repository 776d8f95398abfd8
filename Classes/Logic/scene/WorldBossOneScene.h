// The map on which the player arranges the town that the world boss's legion will attack.
#pragma once

#include "Classes/Logic/scene/EditScene.h"

class WorldBossOneScene : public EditScene {
public:
    WorldBossOneScene();
    void SetMap(engine::Ptr<NormalMap> map) override;

    // The first function adds a building at the cell of its record, the second one at the given cell; column
    // -1: on any free cells. False if its cells aren't free. With `select` the player can drag it at once.
    using EditScene::AddBuilding;
    bool AddBuilding(Building* building, bool select, int column, int row);
    // If the player is dragging a building, ends that move. Returns all buildings with their cells.
    std::map<Building*, engine::Point> GetAllBuilding();
};
