#include "Classes/Logic/scene/SceneManager.h"

#include "Classes/Platform/base/NotBuilt.h"

int SelfScene::Init(int map) {
    m_mapId = map;
    return 1;
}
bool SelfScene::LoadMap(int32_t& step) {
    NOT_BUILT("SelfScene::LoadMap");
    ++step;
    return true;
}
int SelfScene::ChangeMap(int map, bool) {
    m_mapId = map;
    return 1;
}
void SelfScene::AddBuilding(Building*) { NOT_BUILT("SelfScene::AddBuilding"); }
void SelfScene::UpdateCapacity(Building*) {}
void SelfScene::UpdateBarrackSpace(Building*) {}
void SelfScene::UpdateAllTip() {}
void SelfScene::UpdateChallengeConsoritaBoss(Building*, bool) {
    NOT_BUILT("SelfScene::UpdateChallengeConsoritaBoss");
}
void SelfScene::AddSoldiers(Building*, uint16_t, int) { NOT_BUILT("SelfScene::AddSoldiers"); }

SceneManager* SceneManager::GetInstance() {
    static auto* manager = new SceneManager;
    return manager;
}

SelfScene* SceneManager::GetSelfScene() { return static_cast<SelfScene*>(GetScene(SceneKind::Home, 0)); }

IScene* SceneManager::GetScene(SceneKind kind, int) {
    auto& scene = m_scenes[kind];
    if (!scene)
        scene = kind == SceneKind::Home ? engine::Ptr<IScene>::adopt(new SelfScene)
                                        : engine::Ptr<IScene>::adopt(new IScene);
    return scene;
}

IScene* SceneManager::FindScene(SceneKind kind) const {
    auto scene = m_scenes.find(kind);
    return scene == m_scenes.end() ? nullptr : scene->second.get();
}

void SceneManager::DeleteScene(SceneKind kind) { m_scenes.erase(kind); }
void SceneManager::InitCurScene() {}
