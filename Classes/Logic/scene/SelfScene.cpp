#include "Classes/Logic/scene/SelfScene.h"

#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "engine/scene/Director.h"

int SelfScene::Init(int id) {
    if (!map()) setMap(MapManager::GetInstance()->GetMap<ModifyableMap>(id, false));
    if (!map()) return 1;
    // Two windows and a bit are as wide as the hill.
    map()->SetZoomScale(engine::Director::winSize().width * 2.2f / float(map()->GetMapWidth()), 0);
    map()->CameraMoveTo(map()->GetMapWidth() / 2, map()->GetMapHeight() / 2, 0);
    map()->SetEnterFrameEvent(engine::bind(this, &SelfScene::OnFrame));
    return map()->GetMapCount();
}

bool SelfScene::LoadMap(int32_t& step) {
    constexpr int piecesPerStep = 5;
    step = map() ? map()->LoadMap(piecesPerStep) : 1;
    return !map() || step == map()->GetMapCount();
}

int SelfScene::ChangeMap(int id, bool redraw) {
    MapManager* maps = MapManager::GetInstance();
    const MapInfo* info = maps->GetMapInfo(id);
    if (!map() || !info || !map()->ChangeMap(*info, maps->GetMapXml(id), redraw)) return 0;
    map()->RemoveMapNode();
    map()->ShowMapNode();
    return map()->GetMapCount();
}

void SelfScene::RemoveBuilding(Building* building) {
    INode* node = building->GetNode();
    if (!node) return;
    RemoveDefenseInfo(node, building);
    if (node == selected()) SetSelectedStatus(nullptr, false);
    map()->RemoveNode(node);
}

void SelfScene::ReplaceBuilding(Building* building, INode* old) {
    const engine::Ptr<INode> kept(old);
    if (old) {
        RemoveDefenseInfo(old, building);
        if (old == selected()) SetSelectedStatus(nullptr, false);
        map()->RemoveNode(old);
    }
    AddBuilding(building, true);
}

void SelfScene::ReplaceBatchBuilding(const std::vector<Building*>& buildings) {
    for (Building* building : buildings)
        if (building->GetNode()) ReplaceBuilding(building, building->GetNode());
}

bool SelfScene::TestAddBuilding(int, int, int, int) { return NOT_BUILT("SelfScene::TestAddBuilding"), false; }
void SelfScene::ContinuouslyBuild(int, int, int) { NOT_BUILT("SelfScene::ContinuouslyBuild"); }

void SelfScene::AddSoldiers(Building*, uint16_t, int) { NOT_BUILT("SelfScene::AddSoldiers"); }
