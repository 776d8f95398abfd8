// An open field of the sand table: its contents from the tables and the server, and its picture. The object
// exists until the next login; its picture only while the map is open.
#pragma once

#include <vector>

#include "Classes/Data/SandTableTables.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Net/NetCenter/SandTableRecords.h"
#include "Classes/Platform/base/Signal.h"

class PuzzleScene;

class SandTableField : public GridField {
public:
    explicit SandTableField(int cell);

    static inline Signal<> offersChanged;   // the buttons for the selected field have to change
    static inline Signal<> contentRemoved;  // the contents of the selected field were removed
    static inline Signal<int> inkChanged;   // the amount of ink in this cell has changed

    // --- Its kind, from the tables
    enum Kind {
        Origin = 0,      // where the hero begins
        Resource = 1,    // gives the player ink
        Shared = 2,      // gives its owner ink; players take it from each other
        Event = 3,       // has a find, which is opened with a key
        Monster = 4,     // has guards
        FirstHouse = 5,  // houses are only pictures
        LastHouse = 8
    };
    int GetType() const { return m_plot ? m_plot->Type : -1; }  // a `Kind`, unlike `GameObject::GetType`
    bool IsFunc() const { return GetType() >= FirstHouse && GetType() <= LastHouse; }  // a house
    bool GivesInk() const { return GetType() == Resource || GetType() == Shared; }
    const T_STL_PLOT* plot() const { return m_plot; }
    static constexpr int ResourceNode = 20312;  // the picture of what grows on a `Resource` field

    // --- Its contents
    // Whether something is on the field, and isn't being upgraded.
    bool IsActive() const { return m_status == Active && m_remaining <= 0; }
    // Whether the field's contents are known, and the field isn't being upgraded. Also true for an empty
    // field.
    bool IsCompleted() const { return m_status != Unknown && m_remaining <= 0; }
    const T_STL_Event* event() const;  // the find on this field; null: none
    // The team of guards, by its id in `StaticDB_ST`; 0: none.
    uint16_t GetMonsterHeamId() const { return GetType() == Monster ? m_entry.id : uint16_t(0); }

    // What can appear on a field whose find was opened, or whose guards were beaten.
    enum Mark : uint8_t { NoMark = 0, Surprise = 1, Chest = 2 };
    Mark mark() const { return m_mark; }

    // --- Ink, and the level that it depends on
    const T_STL_BuildInfo* building() const;                     // null if the field gives no ink
    const T_STL_BuildLvlInfo* level() const { return m_level; }  // null if the field has none
    // Null if there is none, or if the player's level is too low for it.
    const T_STL_BuildLvlInfo* nextLevel() const;
    int GetLvl() const { return m_level ? m_level->level : 0; }
    int stored() const { return int(m_stored); }
    bool IsFullEnough() const { return m_ready; }  // there is enough ink to show a bubble
    bool IsOwer() const;                           // whether the player holds this shared field
    int64_t owner() const { return m_owner; }  // the player who holds this shared field; -1: not known yet
    void SetStorage(double amount);            // sets the ink, and whether it is enough for a bubble
    // Requests the field's ink. The field counts as empty at once.
    void RequestGainRes();

    // --- Data from the server; null: the field is empty
    void SyncSandTableBuild(const MSG_RESP_SANDTABLEBUILDINFO_TEMP* entry);
    void SyncSandTablePvpField(const MSG_RESP_SANDTABLEPVPFIELD_TEMP* entry);
    void SyncSandTableEvent(const MSG_RESP_SANDTABLEVENT_TEMP* entry);
    void SyncSandTableEctype(const MSG_RESP_SANDTABLEVENT_TEMP* entry);  // guards
    void SyncSandTableFunc();                                            // shows a house, which needs no data
    // Changes the field's mark. While a find or guards are on the field, the mark can only be removed.
    void SyncAdvancedEvent(Mark mark);
    // The field is being upgraded. Its new picture appears when the work is done.
    void SyncUpgradeResBuild(const MSG_RESP_UPGRADESANDTABLERESBUILD& entry);
    void NotifyUpgradePvpField() { beginWork(); }

    void SetCanReach(bool reachable) override;
    void SetSelected();
    void ClearSelected();
    // Called when the hero has arrived on the field.
    void OnArrived();
    // Called when the map closes.
    void OnExit();
    void Update(float seconds);

    // --- The bubble and the bar above the field
    void UpdateBubble();
    void UpdateProgress();

private:
    enum Status : uint8_t {
        Unknown,  // the server hasn't sent its contents yet
        Active,   // something is on the field
        Empty
    };
    static PuzzleScene* map();  // null while another map is shown
    // Shows a picture. `status`: for finds `findLook`, for other fields `reachLook`.
    void show(int node, int status, int level = 1);
    int findLook() const;  // the status of a find's picture, which depends on the key
    // Depends on whether the hero can reach the field.
    int reachLook() const { return m_reachable ? 0 : 1; }
    void showMark();
    void clear(Status status);
    void clearMeeting();  // removes a find or guards
    void removeNode();
    void appearShining();
    void stopShining();
    void changeLook();
    // While a reward is being shown, the find waits for `pause` seconds.
    void showFindAfterRewards(float pause);
    void showNextFind(float seconds);

    // --- In SandTableFieldInk.cpp: ink and upgrades
    void beginWork();
    void endWork();
    void countTime(float seconds);
    void produce(float seconds);
    bool isWorthwhile(double amount) const;
    void store(double amount);  // sets the ink, but leaves `m_ready`

    const T_STL_PLOT* m_plot = nullptr;
    Status m_status = Unknown;
    Mark m_mark = NoMark;
    bool m_selected = false;
    MSG_RESP_SANDTABLEVENT_TEMP m_entry{};  // a find or guards
    int m_head = 0;                         // the guards' leader
    float m_reshow = 0;                     // seconds until the next find is shown; 0: none waits
    std::vector<int> m_shine;               // effects that run while something appears

    const T_STL_BuildLvlInfo* m_level = nullptr;
    int64_t m_owner = -1;
    double m_stored = 0, m_worked = 0;  // `m_worked`: seconds of work for the next ink
    bool m_ready = false;               // whether there is enough ink to show a bubble
    // Seconds until the upgrade is done; below 0: until the field's owner may be attacked.
    float m_remaining = 0;
    int m_whole = 0;       // length of the upgrade or protection in seconds, for its bar; 0: none
    bool m_grows = false;  // it is being upgraded
};
