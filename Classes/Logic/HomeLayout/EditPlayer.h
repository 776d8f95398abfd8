// The editor of the player's town: copies of his buildings, on the edit map or in the store beside it, and
// three saved layouts. The real town gets a layout after the server has accepted it and the editor is closed.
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

    // --- Opening and closing
    static inline Signal<> opening;  // the town is copied, but not shown yet
    static inline Signal<> opened, closed;
    static inline Signal<> planChanged;  // the map, the store, or what `IsRemoving` and `IsModified` return
    static inline Signal<bool> choiceChanged;  // true: another building, or none, is selected
    void CreateEditMap();                      // opens the editor
    // Saves the layout, and closes the editor when the server has accepted it. If it can't be saved, the
    // player is asked.
    void ExitEditMode();
    void DoExitEditMode();  // closes the editor at once
    void ResetAll() override;

    // --- Layouts
    static constexpr int Layouts = 3;
    int GetHomeLayoutIndex() const;  // the slot of the layout that is edited: 0 to 2
    // Saves the layout on the map, and sends it to the server. If buildings are missing on it, it is only
    // saved on the device, and this returns false.
    bool SaveHomeLayout(int slot);
    bool SaveCurHomeLayout();  // saves the layout in its own slot
    // Shows a saved layout. False if the slot is empty.
    bool LoadHomeLayout(int slot);
    // Opens another layout. If the slot is empty, it starts as a copy of the current one.
    bool SwitchToHomeLayout(int slot);
    void SetBuildingModifyFlag(bool modified);             // sets `IsModified`
    bool IsModified() const { return m_modified; }         // whether changes aren't saved yet
    bool IsWaiting() const { return m_saving.isTaken(); }  // for the server's answer

    // --- The store
    const BuildingStore& store() const { return m_store; }
    const std::vector<BuildingNode>& GetBuildingNodesList() const { return m_store.groups(); }
    int GetCanMoveBuildingCount() const { return m_store.count(); }  // counts only buildings in the store
    int GetMovableCount() const;  // counts buildings in the store and on the map, but no obstacles
    // Selects a group by its key, 0 for none. Taps on the map then place its buildings one by one.
    void choose(int key);
    const BuildingNode* chosen() const { return m_store.chosen(); }
    bool placeChosen(int column, int row) override;
    // Moves a building to the store. If it belongs to the selected line of walls, moves the whole line.
    void RemoveBuilding(Building* building) override;
    void RemoveAllBuilding();
    // While it is on, taps on buildings move them to the store.
    void SetRemoving(bool removes);
    bool IsRemoving() const override { return m_removing; }

    std::vector<Building*> storedWalls(int kind, int level) const override {
        return m_store.walls(kind, level);
    }
    void wallsLaid(const std::vector<Building*>& walls) override;

    // --- Overridden functions of `PlayerBase`, and messages
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    void PickUpGameObject(GameObject* object, bool wholeRow = false) override;
    void update(float seconds) override;

    // Obstacles such as boulders can be removed while the editor is open. `seconds`: until it is done; `amount`:
    // what was found below the obstacle.
    void Server_RespDelBuilding(int32_t id, int32_t seconds);
    void Server_RespDelBuildingCompleted(int32_t id, int32_t amount);
    void Server_RespChangeBuildingPos(const MSG_RESP_CHANGEBUILDINGPOS& message);

private:
    EditPlayer();
    EditScene* scene() const;  // null once the editor's map was deleted
    void copyHome();
    void UpdateSelfScene();  // applies the accepted layout to the real town
    bool RequestHomeLayout(const BuildingLayout& layout);
    void store(Building* building);  // stores a building that isn't on the map
    // Stores a building, unless it is an obstacle or in the store already.
    void moveToStore(Building* building);
    void storeMisplaced();  // the buildings for which there was no place on the map

    BuildingStore m_store;
    bool m_removing = false, m_modified = false;
    bool m_leaving = false;  // the editor closes when the server has accepted the layout
    RequestLock m_saving;
    BuildingLayout m_applied;  // accepted by the server; the real town gets it when the editor closes
};

EditPlayer* GetEditPlayer();
