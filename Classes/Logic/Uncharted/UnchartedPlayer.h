// The hero's way over a floor of the uncharted lands: its fields, who waits there, and the way down.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "Classes/Logic/SandTable/GridMapOwner.h"
#include "Classes/Platform/base/Signal.h"

class UnchartedField : public GridField {
public:
    explicit UnchartedField(int cell);

    enum Kind : uint8_t { Inactive = 0, Plain = 1, Monster = 2, Boss = 3, Special = 4, Exit = 5 };
    Kind kind() const { return m_kind; }
    bool IsActive() const { return m_kind != Inactive; }
    void SetCanReach(bool reachable) override;

    void SyncUnchartedFieldMonster();
    void SyncUnchartedFieldFunc();
    // The hero stands on it, or the player wants what is there.
    void open() const;
    // The floor goes.
    void remove();

private:
    void show(int node, int status);

    Kind m_kind = Inactive;
};

class UnchartedPlayer : public GridMapOwner {
public:
    static UnchartedPlayer* Instance();

    static inline Signal<> infoChanged;    // stamina, score or floor
    static inline Signal<> offersChanged;  // what can be done on the chosen field
    static inline Signal<> left;           // whoever was on it
    static inline Signal<> exitReached, seasonRewarded;

    void OnEnterForeground();
    void OnEnterBackground();
    // What the model knows now takes the place of the old floor.
    void ChangeFloor();
    void ReturnHome();
    void ResetAll() override;

    int GetSp() const { return m_sp; }
    void SetSp(int sp);
    UnchartedField* GetField(int cell) const;

protected:
    int stepsLeft() const override;
    void spendStamina() override;
    GridField* fieldAt(int cell) const override { return GetField(cell); }
    void selectionChanged(GameObject* from, GameObject* to) override;
    void tellMove(int cell, int steps) override;
    void arrived(GameObject* field) override;

private:
    UnchartedPlayer();

    // In the order in which a floor is built, one a frame.
    enum LoadSetup : uint8_t { Tables, Plots, Monsters, Figure, Screen, LoadEnds };
    void startLoading();
    void loadFrame(float dt);
    bool load();
    void loaded();
    void addPlots();
    void clearFloor();
    void syncMonsters();
    void readPlace();

    std::map<int, std::unique_ptr<UnchartedField>> m_fields;
    int m_step = LoadEnds;
    int32_t m_table = 0;
    bool m_plotsCome = false;
    int m_sp = 0;
};
