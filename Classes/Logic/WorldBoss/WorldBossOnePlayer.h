// The town that the player lays out against the world boss's legion: copies of his heroes and of some of his
// buildings, on a map of their own. Buildings that aren't on the map are in the store. When the server has
// agreed to the battle, the same town is built on the battle's map.
#pragma once

#include "Classes/Logic/HomeLayout/BuildingStore.h"
#include "Classes/Logic/HomeLayout/LaidTown.h"
#include "Classes/Logic/scene/WallLineTool.h"
#include "Classes/Net/RequestLock.h"

void InstallWorldBossTown();  // called by `InstallWorldBoss`

class WorldBossOneScene;

class WorldBossOnePlayer final : public LaidTown, public LayoutOwner {
public:
    static WorldBossOnePlayer* Instance();
    PlayerBase& player() override { return *this; }

    // --- Entering and fighting
    void CreateWorldBossOneMap();  // copies the player's town, and shows the first layout
    void ResetAll() override;      // removes the town, and ends its battle
    // Saves and sends the layout. If the server agrees, the battle begins.
    void AttackWorldBossMonster();
    void Server_RespWorldBossLegionStart(bool begins);    // WorldBossMgr calls this with the server's answer
    bool IsWaiting() const { return m_asked.isTaken(); }  // whether the server's answer is awaited

    // --- Layouts, which are saved on the device
    static constexpr int Layouts = 3;
    int layoutIndex() const { return m_index; }  // number of the layout on the map, from 0
    bool SaveMap();                              // false if the layout can't be saved
    // Loads a layout, without saving the one on the map; after the last one follows the first. An empty
    // layout begins as a copy of the player's home.
    void LoadMapByIndex(int index);
    // One of the layouts is marked as the default. The mark is only shown.
    bool isDefault() const;
    bool makeDefault();  // false if the layout already was the default, or can't be saved

    // --- The store
    const BuildingStore& store() const { return m_store; }
    int laid() const { return int(GetBuildingCount()) - m_store.count(); }  // buildings on the map
    void choose(int key);  // selects a group of equal buildings by its `BuildingNode::key`; 0: none
    bool placeChosen(int column, int row) override;
    void RemoveBuilding(Building* building) override;
    void RemoveAllBuilding();
    std::vector<Building*> storedWalls(int kind, int level) const override {
        return m_store.walls(kind, level);
    }
    void wallsLaid(const std::vector<Building*>& walls) override;

    // --- Functions of the base classes
    void lookAt(Building& building) override;
    void PickUpGameObject(GameObject* object, bool wholeRow = false) override;
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;

private:
    WorldBossOnePlayer() : LaidTown(OwnerKind::WorldBoss) {}
    WorldBossOneScene* scene() const;  // null while the layout's map isn't open
    void copyHome();
    BuildingLayout homeLayout() const;  // where this town's buildings are at the player's home
    BuildingLayout layoutOnMap();       // their current places; none if the map isn't open
    void moveDefaultFromEmpty();
    bool lay(Building& building, int column, int row);
    void putBack(Building& building);
    void selectInStore(int key);
    void CreateWorldBossOneBattleMap();

    BuildingStore m_store;
    int m_index = 0;
    RequestLock m_asked{[this] { changed(); }};
    bool m_fights = false;  // whether the town is on the battle's map
};

WorldBossOnePlayer* GetWorldBossOnePlayer();
