// What floats above somebody in a battle: his health, for heroes also their rage, level and stars.
#pragma once

#include "Classes/Logic/Object/INode.h"

class D_ProgressEx;
class Hero;

// The bars come from a pool, and go back with this.
class HealthBar {
public:
    struct Look {
        bool own = false;  // of the player's side
        int maximum = 0;
        int rage = -1;  // -1: he knows none
    };
    static void preload();  // its pictures, before a battle begins
    HealthBar();
    HealthBar(HealthBar&& other) noexcept;
    HealthBar& operator=(HealthBar&& other) noexcept;
    ~HealthBar();

    void build(INode* unit, const Look& look);
    // Pets have no health of their own to show.
    explicit operator bool() const { return m_health; }

    void setMaximum(int maximum);
    int value() const;
    void setValue(int value);
    void setRage(int rage);
    void show(bool visible);

    // Of the group that the unit bears; and in it. Heroes have a level, with the stars of their fate.
    enum Tag { GroupTag = 200, HealthTag = 10, LevelTag = 11, RageTag = 20 };

private:
    engine::Ptr<D_ProgressEx> m_health, m_rage;
};
