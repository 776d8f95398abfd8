#include "Classes/Logic/scene/SceneManager.h"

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
