// The player at the sand table: how far he has come there, the map with its fields, and his hero on it.
// Everything goes on while he is elsewhere; only the map itself is built when he comes, one step a frame.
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

    static inline Signal<> infoChanged;  // level, stamina or ink
    static inline Signal<> levelRises;   // news that the player closes before more is uncovered
    static inline Signal<const SandTableField&> ownerChanged;

    // --- The map is on the stage, or makes room for a battle, or closes.
    void OnEnterForeground();
    void OnEnterBackground();
    void OnExit();
    void ReturnHome();
    // Another account begins.
    void Clear();

    // Once a second at the table, and each frame while it loads.
    void update(float seconds) override;
    // Always.
    void passTime(float seconds);
    // As every owner, when the city is entered.
    void ResetAll() override { OnExit(); }

    using Fields = std::map<int, std::unique_ptr<SandTableField>>;
    const Fields& fields() const { return m_fields; }
    SandTableField* GetField(int cell) const;
    void SetSp(int stamina);
    // Offers more of it, or says why there can't be any.
    void BuySp();
    float GetSpRecovery() const { return m_recovery; }  // seconds until there is more
    SandTableEvents& events() { return m_events; }
    void Server_RespSetHeroLineup();

    // A higher level has uncovered more: it is shown field by field, once the player has closed the news.
    const std::deque<int>& revealed() const { return m_toShow; }
    void PlayUpgradeSTL();

    // --- PuzzleGathering.cpp: blue ink, and the fields that change hands
    static constexpr int32_t MostEssence = 50'000'000;
    // False when nothing was there, or not enough to be worth it. Whatever else is ready comes along.
    bool GainResource(SandTableField* field, bool onlyWorthwhile);
    void keepStorage(const SandTableField& field);
    // Null for others.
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

    // In the order in which the map is built.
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
    // True once all of them are there.
    bool addPuzzles(int fromLevel, int toLevel);
    template <class Entry, size_t N>
    void sync(SandTableField::Kind kind, const Entry (&list)[N], int count,
              void (SandTableField::*tell)(const Entry*));
    void syncShared();

    void Server_RespSandTableInfo(const MSG_RESP_SP_INFO& message);
    // A list that belongs to a step: remembered while the map is closed or loads.
    template <class List>
    void take(List& list, const List& news, LoadSetup step);
    void raiseLevel(uint8_t to);
    void showFrame(float dt);
    void lookAt(int cell);
    void uncover(int cell);
    void furnish(int cell);
    void endLevelShow();

    void listenForGathering();
    void listenForShared();
    void sweep();
    void bindShared(int cell);

    Fields m_fields;
    std::deque<LoadSetup> m_toLoad;
    int32_t m_table = 0;
    int m_puzzlesComing = 0;  // batches that still appear
    bool m_levelKnown = false, m_asked = false, m_cutOff = false;
    RequestLock m_progressAsked;
    float m_recovery = 0;

    MSG_RESP_SANDTABLEBUILDINFO m_resources{};
    MSG_RESP_SANDTABLEVENT m_finds{};
    MSG_RESP_SANDTABLEECTYPE m_monsters{};
    std::map<int, MSG_RESP_SANDTABLEPVPFIELD_TEMP> m_shared;  // by cell
    std::map<int64_t, MSG_RESP_SANDTABLEOWNERINFO> m_owners;  // by user
    float m_sharedSeconds = 0;                                // a part of one
    static constexpr int Rests = -1;
    int m_sweep = Rests;  // the next cell that is gathered by itself

    bool m_levelShow = false, m_sharedRevealed = false;
    std::deque<int> m_toShow;  // cells
    float m_showTime = 0;
    size_t m_showStep = 0;

    SandTableEvents m_events{*this};
};

PuzzlePlayer* GetPuzzlePlayer();
