// The map of a floor in the uncharted lands: its fields with monsters, boss and exit, and the hero who walks
// over them.
#pragma once

#include <map>
#include <memory>

#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Platform/base/Signal.h"

class UnchartedField : public GridField {
public:
    explicit UnchartedField(int cell);

    // What is on the field. `Special`: nothing, as on a plain field.
    enum Kind : uint8_t { Inactive = 0, Plain = 1, Monster = 2, Boss = 3, Special = 4, Exit = 5 };
    Kind kind() const { return m_kind; }
    bool IsActive() const { return m_kind != Inactive; }  // false: the map has no such field
    void SetCanReach(bool reachable) override;

    // Show what is on the field according to `Player_Uncharted`. The first function shows monsters, the boss
    // or nothing; the second one shows the exit.
    void SyncUnchartedFieldMonster();
    void SyncUnchartedFieldFunc();
    // Opens the window for what is on the field.
    void open() const;
    // Removes the picture of what is on the field.
    void remove();

private:
    Kind currentKind() const;
    void show(int node, int status);
    void showGlow();

    Kind m_kind = Inactive;
};

class UnchartedPlayer : public GridMapOwner {
public:
    static UnchartedPlayer* Instance();

    static inline Signal<> infoChanged;     // stamina, score or floor have changed
    static inline Signal<> offersChanged;   // the buttons for the selected field have to change
    static inline Signal<> foesGone;        // the monsters or the boss have left the selected field
    static inline Signal<> exitReached;     // the hero is at the exit to the next floor
    static inline Signal<> seasonRewarded;  // the reward for the last season has arrived

    // Opens the map: loads the floor, or shows it again after a battle.
    void OnEnterForeground();
    void OnEnterBackground();
    // Replaces the map by the new floor in `Player_Uncharted`.
    void ChangeFloor();
    void ReturnHome();
    void ResetAll() override;

    int GetSp() const { return m_sp; }
    void SetSp(int sp);
    UnchartedField* GetField(int cell) const;  // null: the floor has no such field

protected:
    int stepsLeft() const override;
    void spendStamina() override;
    GridField* fieldAt(int cell) const override { return GetField(cell); }
    void selectionChanged(GameObject* from, GameObject* to) override;
    void tellMove(int cell, int steps) override;
    void arrived(GameObject* field) override;

private:
    UnchartedPlayer();

    // The steps that load a floor, in this order.
    enum LoadSetup : uint8_t { Tables, Plots, Monsters, Figure, Screen, LoadEnds };
    void startLoading();
    void goOnLoading();
    void stopLoading();
    void loadFrame(float dt);
    bool load();  // false: the step isn't finished
    void loaded();
    void addPlots();
    void clearFloor();
    void syncMonsters();
    void readFloor();  // updates the open map from the new values in `Player_Uncharted`

    std::map<int, std::unique_ptr<UnchartedField>> m_fields;  // by cell
    LoadSetup m_step = LoadEnds;                              // `LoadEnds`: nothing is being loaded
    int32_t m_table = 0;                                      // the next table to read
    bool m_plotsCome = false;                                 // the fields are still appearing
    int m_sp = 0;  // the stamina that is shown; during a walk it falls with each step
};
