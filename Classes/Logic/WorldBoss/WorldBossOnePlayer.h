// The town that the player lays out against the world boss's legion: copies of his heroes and of some of his
// buildings, on a map of their own. Buildings that aren't on the map are in the store. When the server has
// agreed to the battle, the same town is built on the battle's map.
#pragma once

#include "Classes/Logic/HomeLayout/BuildingStore.h"
#include "Classes/Logic/HomeLayout/LaidTown.h"
#include "Classes/Logic/scene/WallLineTool.h"
#include "Classes/Net/RequestLock.h"

void InstallWorldBossTown();

class WorldBossOneScene;

class WorldBossOnePlayer final : public LaidTown, public LayoutOwner {
public:
    static WorldBossOnePlayer* Instance();
    PlayerBase& player() override { return *this; }

    // --- Entering and fighting
    void CreateWorldBossOneMap();  // copies the player's town, and shows the first layout
    void ResetAll() override;
    // Sends the layout. If the server agrees, the battle begins.
    void AttackWorldBossMonster();
    void Server_RespWorldBossLegionStart(bool begins);
    bool IsWaiting() const { return m_asked.isTaken(); }

    // --- Layouts
    static constexpr int Layouts = 3;
    int layoutIndex() const { return m_index; }
    bool SaveMap();
    // Loads a layout; after the last one follows the first. An empty layout begins as a copy of the player's
    // home.
    void LoadMapByIndex(int index);
    bool isDefault() const;
    bool makeDefault();

    // --- The store
    const BuildingStore& store() const { return m_store; }
    int laid() const { return int(GetBuildingCount()) - m_store.count(); }
    void choose(int key);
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
    WorldBossOneScene* scene() const;
    void copyHome();
    BuildingLayout homeLayout() const;
    BuildingLayout layoutOnMap();
    void putBack(Building& building);
    void CreateWorldBossOneBattleMap();

    BuildingStore m_store;
    int m_index = 0;
    RequestLock m_asked{[this] { changed(); }};
    bool m_fights = false;
};

WorldBossOnePlayer* GetWorldBossOnePlayer();
