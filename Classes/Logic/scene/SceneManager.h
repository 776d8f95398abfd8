// One scene of each kind, made when it is first needed.
#pragma once

#include <map>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/scene/SelfScene.h"

class SceneManager {
public:
    static SceneManager* GetInstance();

    SelfScene* GetSelfScene();
    // The map counts only when the scene is made.
    IScene* GetScene(SceneKind kind, int map);
    // Null when it isn't there.
    IScene* FindScene(SceneKind kind) const;
    void DeleteScene(SceneKind kind);
    // That of the current game state. Null for a battle or an edited layout that hasn't been set up.
    IScene* GetCurScene();
    NormalMap* GetCurMap();
    // Prepares what is shown on it.
    void InitCurScene();
    // None of the modes exists in which heroes fight on a map of their own.
    bool NotInArenaScene() const;

private:
    std::map<SceneKind, engine::Ptr<IScene>> m_scenes;
};
