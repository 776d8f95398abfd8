// The bars above a unit in a battle: its health, and for heroes their rage, level and stars.
#pragma once

#include "Classes/Logic/Object/INode.h"

class D_ProgressEx;
class Hero;

// The bars above a unit. `build` adds them from a pool; they return there when this object is deleted.
class HealthBar {
public:
    struct Look {
        bool own = false;  // whether it has the colours of the player's side
        int maximum = 0;   // health at which the bar is full
        int rage = -1;     // -1: the unit has no rage
    };
    static constexpr int MostRage = 10000;  // rage at which the bar is full
    static void preload();                  // preloads its usual pictures
    HealthBar();
    HealthBar(HealthBar&& other) noexcept;
    HealthBar& operator=(HealthBar&& other) noexcept;
    ~HealthBar();

    // Adds the bars above a unit, with full health. The bars of soldiers and buildings are hidden until
    // `show` is called.
    void build(INode* unit, const Look& look);
    // False if there is no bar, as for pets, whose health isn't shown.
    explicit operator bool() const { return m_health; }

    // These functions do nothing without a bar.
    void setMaximum(int maximum);  // the bar only changes with the next `setValue`
    int value() const;             // the health that is shown
    void setValue(int value);
    void setRage(int rage);
    void show(bool visible);  // shows or hides the health

    // Tags: of the group, which is a child of the unit, and of the controls in it. Soldiers and buildings
    // have no level.
    enum Tag { GroupTag = 200, HealthTag = 10, LevelTag = 11, RageTag = 20 };

private:
    engine::Ptr<D_ProgressEx> m_health, m_rage;
};
