// The home hill: so far its ground, on which the buildings will stand.
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "engine/scene/Director.h"

SelfScene::SelfScene() = default;
SelfScene::~SelfScene() = default;

engine::Node* SelfScene::GetMapLayer() { return m_map; }

int SelfScene::Init(int map) {
    if (!m_map && (m_map = MapManager::GetInstance()->GetMap(map, false))) {
        m_mapId = map;
        // Two windows and a bit are as wide as the hill.
        m_map->SetZoomScale(engine::Director::winSize().width * 2.2f / float(m_map->GetMapWidth()), 0);
        m_map->CameraMoveTo(m_map->GetMapWidth() / 2, m_map->GetMapHeight() / 2, 0);
    }
    return m_map ? m_map->GetMapCount() : 1;
}

bool SelfScene::LoadMap(int32_t& step) {
    constexpr int piecesPerStep = 5;
    step = m_map ? m_map->LoadMap(piecesPerStep) : 1;
    return !m_map || step == m_map->GetMapCount();
}

int SelfScene::ChangeMap(int map, bool redraw) {
    MapManager* maps = MapManager::GetInstance();
    const MapInfo* info = maps->GetMapInfo(map);
    if (!m_map || !info || map == m_mapId || !m_map->SetMap(*info, maps->GetMapXml(map), redraw)) return 0;
    m_mapId = map;
    return m_map->GetMapCount();
}

void SelfScene::AddBuilding(Building*) { NOT_BUILT("SelfScene::AddBuilding"); }
void SelfScene::UpdateCapacity(Building*) {}
void SelfScene::UpdateBarrackSpace(Building*) {}
void SelfScene::UpdateAllTip() {}
void SelfScene::UpdateChallengeConsoritaBoss(Building*, bool) {
    NOT_BUILT("SelfScene::UpdateChallengeConsoritaBoss");
}
void SelfScene::AddSoldiers(Building*, uint16_t, int) { NOT_BUILT("SelfScene::AddSoldiers"); }
