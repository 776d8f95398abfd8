// A field of the sand table that the player has uncovered: what the tables and the server say is there, and
// how it is shown. It stays for as long as the account plays; only its picture comes and goes with the map.
#pragma once

#include "Classes/Data/SandTableTables.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Signal.h"

class PuzzleScene;

class SandTableField : public GridField {
public:
    explicit SandTableField(int cell);

    static inline Signal<> offersChanged;  // what can be done on the chosen field
    static inline Signal<> left;           // whatever was on it
    static inline Signal<int> gave;        // the field's number: it holds more now, or less

    // --- Its kind, by the tables
    static constexpr int Protection = 4 * 3600;  // seconds for which nobody may attack a new owner
    enum Kind { Origin = 0, Resource = 1, Shared = 2, Event = 3, Monster = 4, FirstHouse = 5, LastHouse = 8 };
    int GetType() const { return m_plot ? m_plot->Type : -1; }
    bool IsFunc() const { return GetType() >= FirstHouse && GetType() <= LastHouse; }
    bool GivesInk() const { return GetType() == Resource || GetType() == Shared; }
    const T_STL_PLOT* plot() const { return m_plot; }

    // --- What is there now
    bool IsActive() const { return m_status == Active && m_remaining <= 0; }
    // Also when there is nothing; not while somebody works on it.
    bool IsCompleted() const { return m_status != Unknown && m_remaining <= 0; }
    const T_STL_Event* event() const;  // null where there is none
    uint16_t GetMonsterHeamId() const { return GetType() == Monster ? m_entry.id : uint16_t(0); }

    // Something that the player finds where a find or a guard has been.
    enum Mark : uint8_t { NoMark = 0, Surprise = 1, Chest = 2 };
    Mark mark() const { return m_mark; }

    // --- Ink, and the level that it depends on
    const T_STL_BuildInfo* building() const;                     // null for other kinds
    const T_STL_BuildLvlInfo* level() const { return m_level; }  // null without an owner's field
    const T_STL_BuildLvlInfo* nextLevel() const;                 // null when it can't grow now
    int GetLvl() const { return m_level ? m_level->level : 0; }
    int stored() const { return int(m_stored); }
    bool IsFullEnough() const { return m_ready; }  // to be worth a bubble
    bool IsOwer() const;
    int64_t owner() const { return m_owner; }
    void SetStorage(double amount);
    // Sends for it; the field is empty at once.
    void RequestGainRes();

    // --- What the server says; null: nothing is there
    void SyncSandTableBuild(const MSG_RESP_SANDTABLEBUILDINFO_TEMP* entry);
    void SyncSandTablePvpField(const MSG_RESP_SANDTABLEPVPFIELD_TEMP* entry);
    void SyncSandTableEvent(const MSG_RESP_SANDTABLEVENT_TEMP* entry);
    void SyncSandTableEctype(const MSG_RESP_SANDTABLEVENT_TEMP* entry);
    void SyncSandTableFunc();
    void SyncAdvancedEvent(Mark mark);
    // It grows: the new look comes when the work is done.
    void SyncUpgradeResBuild(const MSG_RESP_UPGRADESANDTABLERESBUILD& entry);
    void NotifyUpgradePvpField() { beginWork(); }

    void SetCanReach(bool reachable) override;
    void SetSelected();
    void ClearSelected();
    // The hero stands on it.
    void OnArrived();
    // The map closes.
    void OnExit();
    void Update(float seconds);

    // --- What hangs over it
    void UpdateBubble();
    void UpdateProgress();

private:
    enum Status : uint8_t { Unknown, Active, Empty };
    void show(int node, int status, int level = 1);
    void clear(Status status);
    void removeNode();
    void appearShining();
    void stopShining();
    int eventLook() const;
    void changeLook(bool selected);
    void beginWork();
    void endWork();
    void produce(float seconds);
    bool isWorthwhile(double amount) const;
    void store(double amount);

    const T_STL_PLOT* m_plot = nullptr;
    Status m_status = Unknown;
    Mark m_mark = NoMark;
    bool m_selected = false;
    MSG_RESP_SANDTABLEVENT_TEMP m_entry{};  // of a find or guard
    int m_head = 0;                         // the guards' leader
    float m_reshow = 0;                     // seconds until the next find is seen
    std::vector<int> m_shine;               // while it appears

    const T_STL_BuildLvlInfo* m_level = nullptr;
    int64_t m_owner = -1;
    double m_stored = 0, m_worked = 0;  // seconds since it last gave something
    bool m_ready = false;
    // Until it has grown; below 0 until others may attack it.
    float m_remaining = 0;
    int m_whole = 0;
    bool m_grows = false;
};
