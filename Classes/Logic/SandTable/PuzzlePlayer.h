// The player at the sand table: his progress, the map with its fields, and his hero on it. Times go on and
// fields produce while he is elsewhere. The map is loaded step by step when he enters. `SandTableProgress` in
// Expeditions.h has his level, experience and stamina.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Logic/SandTable/SandTableEvents.h"
#include "Classes/Logic/SandTable/SandTableField.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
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
    // Called when the player enters the main city: closes the map.
    void ResetAll() override { OnExit(); }

    using Fields = std::map<int, std::unique_ptr<SandTableField>>;  // by cell
    const Fields& fields() const { return m_fields; }
    SandTableField* GetField(int cell) const;  // null: the cell has no field, or it isn't open yet
    void SetSp(int stamina);                   // also updates the fields within reach
    // Offers stamina, or tells the player why he can't have more. Does nothing while the hero walks.
    void BuySp();
    float GetSpRecovery() const { return m_recovery; }  // seconds until the stamina grows
    SandTableEvents& events() { return m_events; }
    // Called when the player's line-up has changed: the figure shows its best hero.
    void Server_RespSetHeroLineup();

    // --- In PuzzleLevels.cpp: a new level
    // The cells of the fields that the new level has opened. `PlayUpgradeSTL` shows them one after the other,
    // when the player has closed the message about the level.
    const std::deque<int>& revealed() const { return m_revealed; }
    void PlayUpgradeSTL();

    // --- In PuzzleGathering.cpp: blue ink and shared fields
    // Collects the ink of a field; with `OnlyWorthwhile` only if there is enough. Then also collects from the
    // other fields that have enough, some at a time. Returns false if nothing was collected.
    enum Gain : bool { HoweverLittle, OnlyWorthwhile };
    bool GainResource(SandTableField* field, Gain gain);
    // Stores a field's ink in its record, from which the field gets it when the map is loaded the next time.
    void keepStorage(const SandTableField& field);
    // Null if the cell has no shared field.
    MSG_RESP_SANDTABLEPVPFIELD_TEMP* GetSandTablePvpFieldById(int cell);
    // Null until the server has sent the owner's name.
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
    // Returns false if the step has to wait, and needs another call.
    bool load(LoadSetup step);
    // Repeats a loading step whose data have arrived after it.
    void loadAgain(LoadSetup step);
    void askForProgress();
    void loaded();
    // Adds the fields of these levels to the map.
    void addPuzzles(int fromLevel, int toLevel);
    SandTableField& openField(int cell);  // returns the cell's field, and makes it if there is none yet
    // Passes each field of a kind its entry in the server's list; null if it has none.
    template <class Entry, size_t N>
    void sync(SandTableField::Kind kind, const Entry (&list)[N], int count,
              void (SandTableField::*tell)(const Entry*));
    void syncShared();
    void stopFrames();  // ends `loadFrame` and `showFrame`

    void Server_RespSandTableInfo(const MSG_RESP_SP_INFO& message);
    // Stores a new list, and runs the loading step that uses it: at once if the map is open, else when it
    // loads.
    template <class List>
    void take(List& list, const List& news, LoadSetup step);

    // A new level
    void raiseLevel(uint8_t to);
    void showFrame(float dt);
    void lookAt(int cell);
    void addField(int cell);
    void showHouse(int cell);
    void endLevelShow();

    // Gathering
    void listenForGathering();
    void listenForShared();
    void sweep();
    SandTableField* fieldOfKind(int cell, SandTableField::Kind kind) const;  // null for any other field
    MSG_RESP_SANDTABLEBUILDINFO_TEMP* resourceEntry(int cell);
    void bindShared(int cell);  // passes the shared field on this cell its record; null: it has none

    Fields m_fields;
    std::deque<LoadSetup> m_toLoad;
    int32_t m_table = 0;        // the next table to read while the map loads
    int m_puzzlesComing = 0;    // groups of fields that are still appearing
    bool m_levelKnown = false;  // the server has sent the player's progress
    bool m_asked = false;       // loading has requested the progress since the login
    // The player left the map while it was loading, so that loading has to begin again.
    bool m_cutOff = false;
    RequestLock m_progressAsked;
    float m_recovery = 0;  // seconds until the stamina grows

    // The last lists of the server
    MSG_RESP_SANDTABLEBUILDINFO m_resources{};
    MSG_RESP_SANDTABLEVENT m_finds{};
    MSG_RESP_SANDTABLEECTYPE m_monsters{};
    std::map<int, MSG_RESP_SANDTABLEPVPFIELD_TEMP> m_shared;  // by cell
    std::map<int64_t, MSG_RESP_SANDTABLEOWNERINFO> m_owners;  // by user
    float m_sharedSeconds = 0;  // fraction of a second that isn't yet in `m_shared`, which has whole seconds

    static constexpr int Rests = -1;
    int m_sweep = Rests;  // the next cell from which ink is collected automatically

    bool m_levelShow = false;       // a new level or its fields are being shown
    bool m_sharedRevealed = false;  // one of the new fields shown so far is shared
    std::deque<int> m_revealed;     // cells of the new fields; the first one is shown now
    float m_showTime = 0;           // seconds since the turn of this first cell began
    size_t m_showStep = 0;          // the next step for the first cell: see `showFrame`

    SandTableEvents m_events{*this};
};

PuzzlePlayer* GetPuzzlePlayer();  // the same as `PuzzlePlayer::Instance`
