#include "Classes/Logic/scene/SceneManager.h"

SceneManager* SceneManager::GetInstance() {
    static auto* manager = new SceneManager;
    return manager;
}

SelfScene* SceneManager::GetSelfScene() { return static_cast<SelfScene*>(GetScene(SceneKind::Home, 0)); }

IScene* SceneManager::GetScene(SceneKind kind, int map) {
    auto& scene = m_scenes[kind];
    if (scene) return scene;
    if (kind == SceneKind::Home) {
        scene = engine::Ptr<IScene>::adopt(new SelfScene);
    } else {
        auto base = engine::Ptr<BaseScene>::adopt(new BaseScene);
        if (base->Init(map)) base->GetMapLayer()->ShowMapNode();
        scene = base;
    }
    return scene;
}

IScene* SceneManager::FindScene(SceneKind kind) const {
    auto scene = m_scenes.find(kind);
    return scene == m_scenes.end() ? nullptr : scene->second.get();
}

void SceneManager::DeleteScene(SceneKind kind) {
    auto scene = m_scenes.extract(kind);
    if (scene.empty()) return;
    scene.mapped()->ResetAll();
    if (NormalMap* map = scene.mapped()->GetMapLayer()) map->remove();
}

void SceneManager::InitCurScene() {}
