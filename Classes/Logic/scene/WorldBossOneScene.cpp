#include "Classes/Logic/scene/WorldBossOneScene.h"

#include "Classes/Logic/Owner/Owners.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Platform/base/NotBuilt.h"

namespace {

// Stands in for the world boss's owner, who keeps nothing yet.
struct NobodysLayout : LayoutOwner {
    PlayerBase& player() override { return *Owners::get(OwnerKind::WorldBoss); }
    std::vector<Building*> storedWalls(int, int) const override { return {}; }
    void wallsLaid(const std::vector<Building*>&) override {}
    bool placeChosen(int, int) override { return false; }
    void RemoveBuilding(Building*) override { NOT_BUILT("WorldBossOnePlayer::RemoveBuilding"); }
} nobody;

LayoutOwner& layoutOwner() {
    LayoutOwner* owner = SceneHub::get().worldBoss;
    return owner ? *owner : nobody;
}

}  // namespace

WorldBossOneScene::WorldBossOneScene() : EditScene(layoutOwner()) {}

void WorldBossOneScene::SetMap(engine::Ptr<NormalMap> ground) {
    EditScene::SetMap(std::move(ground));
    showMiddle(2.5f);
}

bool WorldBossOneScene::AddBuilding(Building* building, bool select, int column, int row) {
    const engine::Point place =
        column < 0 ? FindCellPos(building->GetBaseID()) : engine::Point{float(column), float(row)};
    if (place.x < 0) return false;
    building->SetPos(uint16_t(place.x), uint16_t(place.y));
    if (!AddBuilding(building)) return false;
    if (!select) return true;
    PlayUpdateAction(building->GetNode());
    MoveNode(building->GetNode());
    return true;
}

std::map<Building*, engine::Point> WorldBossOneScene::GetAllBuilding() {
    NodeMoveEnd(false);
    return buildingCells();
}
