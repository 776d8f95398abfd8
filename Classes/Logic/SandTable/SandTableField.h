// A field of the sand table that the player has uncovered: what the tables and the server say is there, and
// how it is shown.
#pragma once

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/SandTable/SandTableRecords.h"

class PuzzleScene;

class SandTableField : public GameObject {
public:
    explicit SandTableField(int cell);

    int cell() const { return GetBaseID(); }

    // --- Its kind, by the tables
    enum Kind { Origin = 0, Resource = 1, Shared = 2, Event = 3, Monster = 4, FirstHouse = 5, LastHouse = 8 };
    int GetType() const { return m_plot ? m_plot->Type : -1; }
    bool IsFunc() const { return GetType() >= FirstHouse && GetType() <= LastHouse; }

    bool IsActive() const { return m_status == Active; }
    bool IsReachable() const { return m_reachable; }
    uint16_t GetMonsterHeamId() const { return GetType() == Monster ? m_entry.id : uint16_t(0); }

    // --- What the server says; null: nothing is there
    void SyncSandTableBuild(const MSG_RESP_SANDTABLEBUILDINFO_TEMP* entry);
    void SyncSandTablePvpField(const MSG_RESP_SANDTABLEPVPFIELD_TEMP* entry);
    void SyncSandTableEvent(const MSG_RESP_SANDTABLEVENT_TEMP* entry);
    void SyncSandTableEctype(const MSG_RESP_SANDTABLEVENT_TEMP* entry);
    void SyncSandTableFunc();

    void SetCanReach(bool reachable);
    void SetSelected();
    void ClearSelected();
    // The hero stands on it.
    void OnArrived();
    // The map closes.
    void OnExit();

private:
    enum Status : uint8_t { Unknown, Active, Empty };
    void show(int node, int status, int level = 1);
    void clear(Status status);
    int eventLook() const;

    const T_STL_PLOT* m_plot = nullptr;
    Status m_status = Unknown;
    bool m_reachable = false, m_selected = false;
    int m_level = 0;                        // of a resource field
    MSG_RESP_SANDTABLEVENT_TEMP m_entry{};  // of a find or guard
    int m_head = 0;                         // the guards' leader
};
