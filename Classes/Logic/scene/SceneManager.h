// Has at most one scene of each kind, made when it is needed.
#pragma once

#include <array>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/scene/SelfScene.h"

class SceneManager {
public:
    static constexpr size_t Kinds = size_t(SceneKind::Guild) + 1;  // Guild is the last kind

    static SceneManager* GetInstance();

    SelfScene* GetSelfScene();
    // Returns a scene, and makes it if needed. `map` only matters then; 0: the usual map of its kind. Null if
    // the map can't be shown.
    template <class Scene = IScene>
    Scene* GetScene(SceneKind kind, int map = 0) {
        return static_cast<Scene*>(get(kind, map));
    }
    // Returns the scene, or null if there is none now.
    template <class Scene = IScene>
    Scene* FindScene(SceneKind kind) const {
        return static_cast<Scene*>(m_scenes[size_t(kind)].get());
    }
    void DeleteScene(SceneKind kind);
    // Deletes a scene that the player leaves, except kinds to which he may return from another map.
    void LeaveScene(SceneKind kind);
    // Deletes all scenes except the player's town.
    void DeleteModes();

    // Returns the scene of the current game state. Null for a `BattleScene` or a layout editor that wasn't
    // set up yet.
    IScene* GetCurScene();
    NormalMap* GetCurMap();
    // Prepares the display of actions for the current map.
    void InitCurScene();
    // False if one of the scenes `Arena`, `HeroBattle`, `SandTable` and `Territory` exists.
    bool NotInArenaScene() const;

private:
    IScene* get(SceneKind kind, int map);

    std::array<engine::Ptr<IScene>, Kinds> m_scenes;
};
