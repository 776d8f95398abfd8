// The player's town while he rearranges it: copies of his buildings, on the edit map or in the store beside
// it, and the three arrangements that he keeps. His real town changes when the server accepts one.
#pragma once

#include "Classes/Logic/HomeLayout/BuildingStore.h"
#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/WallLineTool.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class EditScene;
struct MSG_RESP_CHANGEBUILDINGPOS;

class EditPlayer : public PlayerBase, public LayoutOwner {
public:
    static EditPlayer* Instance();
    PlayerBase& player() override { return *this; }

    // --- In and out
    static inline Signal<> opening, opened, closed;
    static inline Signal<> planChanged;
    static inline Signal<bool> choiceChanged;  // true: another building
    void CreateEditMap();
    // Saves first, and leaves when the server has agreed. When it can't be saved, asks.
    void ExitEditMode();
    void DoExitEditMode();
    void ResetAll() override;

    // --- Arrangements
    static constexpr int Layouts = 3;
    int GetHomeLayoutIndex() const;
    // The one on the map. False for one that leaves a building out: it is kept, but not sent.
    bool SaveHomeLayout(int slot);
    bool SaveCurHomeLayout();
    bool LoadHomeLayout(int slot);
    // An empty one begins as the present one.
    bool SwitchToHomeLayout(int slot);
    void SetBuildingModifyFlag(bool modified);
    bool IsModified() const { return m_modified; }
    bool IsWaiting() const { return m_asked.isTaken(); }  // for the server

    // --- The store
    const BuildingStore& store() const { return m_store; }
    const std::vector<BuildingNode>& GetBuildingNodesList() const { return m_store.groups(); }
    int GetCanMoveBuildingCount() const { return m_store.count(); }
    int GetMovableCount() const;  // there and on the map
    // By the group's key, 0 for none: taps on the map place its buildings one by one.
    void choose(int key);
    const BuildingNode* chosen() const { return m_store.chosen(); }
    bool placeChosen(int column, int row) override;
    // Back into the store, with the whole line of walls if one is selected.
    void RemoveBuilding(Building* building) override;
    void RemoveAllBuilding();
    // Then taps send buildings back.
    void SetRemoving(bool removes);
    bool IsRemoving() const override { return m_removing; }

    std::vector<Building*> storedWalls(int kind, int level) const override {
        return m_store.walls(kind, level);
    }
    void wallsLaid(const std::vector<Building*>& walls) override;

    // --- As every owner
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    void PickUpGameObject(GameObject* object, bool flag) override;
    void update(float seconds) override;

    // What grows wild can be cleared away meanwhile.
    void Server_RespDelBuilding(int32_t id, int32_t seconds);
    void Server_RespDelBuildingCompleted(int32_t id, int32_t amount);
    void Server_RespChangeBuildingPos(const MSG_RESP_CHANGEBUILDINGPOS& message);

private:
    EditPlayer();
    EditScene* scene() const;
    void copyHome();
    void UpdateSelfScene();
    bool RequestHomeLayout(const BuildingLayout& layout);
    void store(Building* building);
    void storeMisplaced();
    void refresh();

    BuildingStore m_store;
    bool m_removing = false, m_modified = false, m_leaving = false;
    RequestLock m_asked;
    BuildingLayout m_applied;
};

EditPlayer* GetEditPlayer();
