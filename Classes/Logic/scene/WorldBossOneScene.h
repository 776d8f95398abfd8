// Where the player lays out the base that the world boss will attack. What he drops there comes by
// TestAddNode.
#pragma once

#include "Classes/Logic/scene/EditScene.h"

class WorldBossOneScene : public EditScene {
public:
    WorldBossOneScene();
    void SetMap(engine::Ptr<NormalMap> map) override;

    // One that has its place already. Column -1: wherever there is room. False when there is none.
    using EditScene::AddBuilding;
    bool AddBuilding(Building* building, bool select, int column, int row);
    // By their cells.
    std::map<Building*, engine::Point> GetAllBuilding();
};
