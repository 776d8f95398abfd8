// The player at the sand table: his progress, the map with its fields, and his hero on it. Times go on and
// fields produce while he is elsewhere. The map is loaded step by step when he enters.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Logic/SandTable/SandTableEvents.h"
#include "Classes/Logic/SandTable/SandTableField.h"
#include "Classes/Net/RequestLock.h"

class PuzzlePlayer : public GridMapOwner, public SandTableProgress {
public:
    static PuzzlePlayer* Instance();

    static inline Signal<> infoChanged;  // new values of level, stamina or ink
    // A new level is announced. When the player closes the message, new fields are shown.
    static inline Signal<> levelRises;
    static inline Signal<const SandTableField&> ownerChanged;

    // --- Showing, pausing and closing the map
    void OnEnterForeground();
    void OnEnterBackground();
    void OnExit();
    void ReturnHome();
    // Clears all data before a login.
    void Clear();

    // As `GridMapOwner::update`. Also goes on collecting ink (see `GainResource`).
    void update(float seconds) override;
    // Counts times and lets fields produce, wherever the player is.
    void passTime(float seconds);
    // The map closes when the player enters the main city.
    void ResetAll() override { OnExit(); }

    using Fields = std::map<int, std::unique_ptr<SandTableField>>;
    const Fields& fields() const { return m_fields; }
    SandTableField* GetField(int cell) const;
    void SetSp(int stamina);  // also updates the fields within reach
    // Offers stamina, or tells the player why he can't have more. Does nothing while the hero walks.
    void BuySp();
    float GetSpRecovery() const { return m_recovery; }  // seconds until the stamina grows
    SandTableEvents& events() { return m_events; }
    void Server_RespSetHeroLineup();

    // The fields that a new level has opened. `PlayUpgradeSTL` shows them one after the other, when the
    // player has closed the message about the level.
    const std::deque<int>& revealed() const { return m_toShow; }
    void PlayUpgradeSTL();

    // --- In PuzzleGathering.cpp: blue ink and shared fields
    // Collects the ink of a field; with `onlyWorthwhile` only if there is enough. Then also collects from the
    // other fields that have enough, some at a time. Returns false if nothing was collected.
    bool GainResource(SandTableField* field, bool onlyWorthwhile);
    void keepStorage(const SandTableField& field);
    // Null if the cell has no shared field.
    MSG_RESP_SANDTABLEPVPFIELD_TEMP* GetSandTablePvpFieldById(int cell);
    const MSG_RESP_SANDTABLEOWNERINFO* GetSandTableOwnerInfo(int64_t user) const;

protected:
    bool isBusy() const override { return m_levelShow; }
    int stepsLeft() const override { return stamina; }
    void spendStamina() override;
    GridField* fieldAt(int cell) const override { return GetField(cell); }
    bool gather(GameObject* field) override;
    void selectionChanged(GameObject* from, GameObject* to) override;
    void tellMove(int cell, int steps) override { RequestMovePlotPoint(cell, steps); }
    void arrived(GameObject* field) override { static_cast<SandTableField*>(field)->OnArrived(); }

private:
    PuzzlePlayer();

    // The steps that load the map, in this order.
    enum LoadSetup : uint8_t {
        Tables,
        FirstPuzzles,
        MorePuzzles,
        Resources,
        SharedFields,
        Events,
        Monsters,
        Houses,
        Figure,
        Screen,
        LoadEnds
    };
    void loadFrame(float dt);
    bool load(LoadSetup step);
    void loadAgain(LoadSetup step);
    void askForProgress();
    void loaded();
    // Adds the fields of these levels to the map.
    void addPuzzles(int fromLevel, int toLevel);
    template <class Entry, size_t N>
    void sync(SandTableField::Kind kind, const Entry (&list)[N], int count,
              void (SandTableField::*tell)(const Entry*));
    void syncShared();

    void Server_RespSandTableInfo(const MSG_RESP_SP_INFO& message);
    // Stores a new list, and runs the loading step that uses it: at once if the map is open, else when it
    // loads.
    template <class List>
    void take(List& list, const List& news, LoadSetup step);
    void raiseLevel(uint8_t to);
    void showFrame(float dt);
    void lookAt(int cell);
    void addField(int cell);
    void syncField(int cell);
    void endLevelShow();

    void listenForGathering();
    void listenForShared();
    void sweep();
    void bindShared(int cell);

    Fields m_fields;
    std::deque<LoadSetup> m_toLoad;
    int32_t m_table = 0;        // the next table to read while the map loads
    int m_puzzlesComing = 0;    // groups of fields that are still appearing
    bool m_levelKnown = false;  // the server has sent the player's progress
    bool m_asked = false;       // loading has requested the progress since the login
    bool m_cutOff = false;      // loading has to begin again
    RequestLock m_progressAsked;
    float m_recovery = 0;

    MSG_RESP_SANDTABLEBUILDINFO m_resources{};
    MSG_RESP_SANDTABLEVENT m_finds{};
    MSG_RESP_SANDTABLEECTYPE m_monsters{};
    std::map<int, MSG_RESP_SANDTABLEPVPFIELD_TEMP> m_shared;  // by cell
    std::map<int64_t, MSG_RESP_SANDTABLEOWNERINFO> m_owners;  // by user
    float m_sharedSeconds = 0;  // fraction of a second that isn't yet in `m_shared`, which has whole seconds
    static constexpr int Rests = -1;
    int m_sweep = Rests;  // the next cell from which ink is collected automatically

    // `m_levelShow`: a new level or its fields are being shown. `m_sharedRevealed`: one of these is shared.
    bool m_levelShow = false, m_sharedRevealed = false;
    std::deque<int> m_toShow;  // cells
    float m_showTime = 0;      // seconds since the first field of `m_toShow` began to appear
    size_t m_showStep = 0;

    SandTableEvents m_events{*this};
};

PuzzlePlayer* GetPuzzlePlayer();
