// The town that the player lays out against the legion of the world boss: copies of his towers, porches and
// heroes, on a map of their own. What isn't on it lies in the store. Once the server agrees, the same town
// stands on the ground where it is fought over.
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

    // --- In and out
    void CreateWorldBossOneMap();  // with the first layout
    void ResetAll() override;
    // Sends it; the answer begins the battle.
    void AttackWorldBossMonster();
    void Server_RespWorldBossLegionStart(bool begins);
    bool IsWaiting() const { return m_asked.isTaken(); }

    // --- Layouts
    static constexpr int Layouts = 3;
    int layoutIndex() const { return m_index; }
    bool SaveMap();
    // One after the other, in a ring. An empty one begins as the player's home.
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

    // --- As every owner
    void lookAt(Building& building) override;
    void PickUpGameObject(GameObject* object, bool flag) override;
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
