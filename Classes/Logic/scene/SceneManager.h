// The scenes as the game controller knows them: one of each kind, made when it is first needed. Of the home
// hill there is the ground; what stands on it, and the other scenes, aren't built yet.
#pragma once

#include <array>
#include <map>

#include "Classes/Data/GameStates.h"
#include "engine/scene/Node.h"

class Building;
class NormalMap;

// The rules of one kind of map. It owns the map layer that is put on the stage.
class IScene : public engine::Ref {
public:
    virtual void ResetAll() {}
    // What is put on the stage; null while there is none.
    virtual engine::Node* GetMapLayer() { return nullptr; }
    // Maps with a base on them.
    virtual void AddBuilding(Building*) {}
    virtual void UpdateCapacity(Building*) {}
    // Marks on a tower for the heroes bound to it: a level for each of three, 0 for none.
    virtual void SetAdvancedStatus(Building*, const std::array<uint8_t, 3>&) {}
    void ShowMapNode() {}
    void Reshow() {}
    // 0 until a map has been read.
    int GetMapId() const { return m_mapId; }

protected:
    int m_mapId = 0;
};

// The home hill. It lives as long as the game.
class SelfScene : public IScene {
public:
    SelfScene();
    ~SelfScene() override;
    engine::Node* GetMapLayer() override;

    // Chooses the map and answers the number of steps that LoadMap takes.
    int Init(int map);
    bool LoadMap(int32_t& step);
    // To another skin; with redraw at once, else by the steps that it answers.
    int ChangeMap(int map, bool redraw);

    void AddBuilding(Building* building) override;
    void UpdateCapacity(Building* building) override;
    void UpdateBarrackSpace(Building* building);
    void UpdateAllTip();
    void UpdateChallengeConsoritaBoss(Building* guildHouse, bool open);  // a bubble that leads to him
    void AddSoldiers(Building* barracks, uint16_t soldier, int count);

private:
    engine::Ptr<NormalMap> m_map;
};

class SceneManager {
public:
    static SceneManager* GetInstance();

    SelfScene* GetSelfScene();
    // The map counts only when the scene is made.
    IScene* GetScene(SceneKind kind, int map);
    // Null when it isn't there.
    IScene* FindScene(SceneKind kind) const;
    void DeleteScene(SceneKind kind);
    // By the current game state.
    void InitCurScene();

private:
    std::map<SceneKind, engine::Ptr<IScene>> m_scenes;
};
