// The player at the sand table: how far he has come there, the map with its fields, and his hero on it.
// Everything goes on while he is elsewhere; only the map itself is built when he comes, one step a frame.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Logic/SandTable/PlayerMsgCache.h"
#include "Classes/Logic/SandTable/SandTableField.h"

void InstallSandTable();

// What other features ask about.
struct SandTableProgress {
    uint16_t stamina = 0;
    int32_t exp = 0;
    uint8_t level = 1;
    int32_t staminaPurchases = 0;  // today

    bool IsActive() const { return stamina || exp; }
};

class PuzzlePlayer : public GridMapOwner, public SandTableProgress {
public:
    static PuzzlePlayer* Instance();

    // --- The map is on the stage, or makes room for a battle, or closes.
    void OnEnterForeground();
    void OnEnterBackground();
    void OnExit();
    // Another account begins.
    void Clear();

    // Once a second at the table, and each frame while it loads.
    void update(float seconds) override;
    // As every owner, when the city is entered.
    void ResetAll() override { OnExit(); }

    SandTableField* GetField(int cell) const;
    void SetSp(int stamina);
    float GetSpRecovery() const { return m_recovery; }  // seconds until there is more

    // A higher level has uncovered more: it is shown field by field, once the player has closed the news.
    void PlayUpgradeSTL();

protected:
    bool isBusy() const override { return m_levelShow; }
    int stepsLeft() const override { return stamina; }
    void takeStep() override { SetSp(stamina - 1); }
    GameObject* fieldAt(int cell) const override { return GetField(cell); }
    int cellOf(const GameObject* field) const override;
    void selectionChanged(GameObject* from, GameObject* to) override;
    void tellMove(int cell, int steps) override;
    void arrived(GameObject* field) override;
    void areaFound(const std::vector<int>& cells, bool complete) override;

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
    void loaded();
    // True once all of them are there.
    bool addPuzzles(int fromLevel, int toLevel);
    template <class Entry, size_t N>
    void sync(SandTableField::Kind kind, const Entry (&list)[N], int count,
              void (SandTableField::*tell)(const Entry*));

    void Server_RespSandTableInfo(const Message& message);
    // A list that belongs to a step: remembered while the map is closed or loads.
    template <class List>
    void take(List& list, const Message& message, LoadSetup step);
    void raiseLevel(uint8_t to);
    void showNext();

    std::map<int, std::unique_ptr<SandTableField>> m_fields;
    std::deque<LoadSetup> m_toLoad;
    int32_t m_table = 0;
    int m_puzzlesComing = 0;  // batches that still appear
    bool m_levelKnown = false, m_asked = false, m_cutOff = false;
    float m_recovery = 0;

    PlayerMsgCache m_cache;
    MSG_RESP_SANDTABLEBUILDINFO m_resources{};
    MSG_RESP_SANDTABLEVENT m_events{};
    MSG_RESP_SANDTABLEECTYPE m_monsters{};
    MSG_RESP_SANDTABLEPVPFIELD m_shared{};

    bool m_levelShow = false;
    std::deque<int> m_toShow;  // cells
};

PuzzlePlayer* GetPuzzlePlayer();
