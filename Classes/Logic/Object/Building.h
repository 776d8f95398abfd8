// One building of a base: its level, the work going on in it, and what it has produced.
#pragma once

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Platform/base/Signal.h"

struct T_BuildLvlInfo;
struct T_BuildSkinLvlInfo;

class Building : public GameObject {
public:
    Building() : GameObject(ObjectBuilding) {}

    // Whom a node shows; null for anybody but a building.
    static Building* of(const INode* node);

    // A record that lives as long as the battle. Null for a kind that the tables don't know.
    static Building* makeForBattle(uint16_t kind, int32_t id, int level, int x, int y);

    void SetBaseID(uint16_t id) override;
    const T_BuildInfo* GetBuildInfo() const { return m_row; }
    // What it is for. False for a house that the tables don't know.
    bool isA(HouseKind kind) const { return m_row && kindOf(*m_row) == kind; }
    bool isA(HouseType type) const { return m_row && typeOf(*m_row) == type; }
    // Heroes may live in it, who strengthen it.
    bool takesCrew() const { return m_row && towerKind(kindOf(*m_row)) >= 0; }
    // The bound hero's id stands in place of what is stored.
    bool bindsHero() const { return isA(HouseKind::HeroPorch) || isA(HouseKind::CarvedPost); }

    uint8_t GetLvl() const { return m_level; }
    void SetLvl(uint8_t level);
    // Null for level 0 and beyond the highest.
    const T_BuildLvlInfo* GetBuildLvlInfo() const { return m_levelRow; }

    // Skins change the look and add a little. Mark 1 is the plain look.
    uint8_t GetSkinMarkID() const override { return m_skinMark; }
    void SetSkinMarkID(uint8_t mark) { m_skinMark = mark ? mark : 1; }
    void SetBuildSkinLvlInfo(const T_BuildSkinLvlInfo* skin);  // null takes it off
    // The level whose picture the node shows: skins have their own hundred.
    int GetNodeLvl() const { return m_level + (m_skinMark - 1) * 100; }

    // Being built, upgraded or removed. Only the server ends the work: the countdown stays at 0 until it
    // does.
    void SetWorkTime(int32_t seconds);
    float GetWorkTime() const { return m_workTime; }
    bool IsIdle() const { return m_idle; }
    int32_t GetSpareTotalTime() const;

    float GetStored() const { return m_stored; }
    void SetStored(float amount) { m_stored = amount, m_clock = 0, m_collectable = false; }
    // Enough has gathered to show the bubble.
    bool IsCollectable() const { return m_collectable; }

    // It holds so much more or less that its picture may change.
    static inline Signal<Building*> refilled;

    // The owner's tick.
    void Update(float dt);

private:
    void countDown(float dt);
    void produce(float dt);
    int fillPercent() const;
    static float growth();  // what the player's standing and events make of it: Player.cpp

    float m_workTime = 0;
    int32_t m_workTimeSent = 0;
    float m_stored = -1;
    float m_clock = 0;  // towards the next step of production
    uint8_t m_level = 0;
    bool m_fresh = false;  // the server has just set the work time: the next step doesn't count
    bool m_idle = true;
    bool m_collectable = false;
    uint8_t m_skinMark = 1;
    const T_BuildInfo* m_row = nullptr;
    const T_BuildLvlInfo* m_levelRow = nullptr;
};
