// One scene of each kind, made when it is first needed.
#pragma once

#include <array>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/scene/SelfScene.h"

class SceneManager {
public:
    static SceneManager* GetInstance();

    SelfScene* GetSelfScene();
    // The map counts only when the scene is made; 0: that of its kind. Null for a map that can't be shown.
    template <class Scene = IScene>
    Scene* GetScene(SceneKind kind, int map = 0) {
        return static_cast<Scene*>(get(kind, map));
    }
    // Null when it isn't there.
    template <class Scene = IScene>
    Scene* FindScene(SceneKind kind) const {
        return static_cast<Scene*>(m_scenes[size_t(kind)].get());
    }
    void DeleteScene(SceneKind kind);
    // Another ground is on the stage now. Places from which the player sets out to fight wait for him; all
    // else goes.
    void LeaveScene(SceneKind kind);
    // Home: nobody waits any longer.
    void DeleteModes();

    // That of the current game state. Null for a battle or an edited layout that hasn't been set up.
    IScene* GetCurScene();
    NormalMap* GetCurMap();
    // Prepares what is shown on it.
    void InitCurScene();
    // None of the modes exists in which heroes fight on a map of their own.
    bool NotInArenaScene() const;

private:
    IScene* get(SceneKind kind, int map);

    std::array<engine::Ptr<IScene>, size_t(SceneKind::Guild) + 1> m_scenes;
};
