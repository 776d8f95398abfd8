// One building of a town: its level, the current work on it, and what it has produced.
#pragma once

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Platform/base/Signal.h"

struct T_BuildLvlInfo;
struct T_BuildSkinLvlInfo;

class Building : public GameObject {
public:
    Building() : GameObject(ObjectBuilding) {}

    // The building that a node shows; null if it shows anything else.
    static Building* of(const INode* node);

    // Creates a building that is deleted after the battle. Null for unknown kinds.
    static Building* makeForBattle(uint16_t kind, int32_t id, int level, int x, int y);

    void SetBaseID(uint16_t id) override;
    const T_BuildInfo* GetBuildInfo() const { return m_row; }
    // The building's purpose. False for unknown buildings.
    bool isA(HouseKind kind) const { return m_row && kindOf(*m_row) == kind; }
    bool isA(HouseType type) const { return m_row && typeOf(*m_row) == type; }
    // Whether heroes can be in it to strengthen it.
    bool takesCrew() const { return m_row && towerKind(kindOf(*m_row)) >= 0; }
    // Whether a hero can be posted on it: then `GetStored` returns his id.
    bool bindsHero() const { return isA(HouseKind::HeroPorch) || isA(HouseKind::CarvedPost); }

    uint8_t GetLvl() const { return m_level; }
    void SetLvl(uint8_t level);
    // Null for level 0 and for levels above the highest.
    const T_BuildLvlInfo* GetBuildLvlInfo() const { return m_levelRow; }

    // Skins change the picture. Without one, the mark is `PlainLook`.
    uint8_t GetSkinMarkID() const override { return m_skinMark; }
    void SetSkinMarkID(uint8_t mark) { m_skinMark = mark ? mark : PlainLook; }
    void SetBuildSkinLvlInfo(const T_BuildSkinLvlInfo* skin);             // null: removes the skin
    int GetNodeLvl() const { return pictureLevel(m_level, m_skinMark); }  // level of its picture

    // Seconds until the building is built, upgraded or removed. A negative time counts up to 0, and until
    // then the building produces nothing. Only the server ends the work: until it does, the time stays at 0.
    void SetWorkTime(int32_t seconds);
    float GetWorkTime() const { return m_workTime; }
    bool IsIdle() const { return m_idle; }  // false until the server has ended the work
    // The seconds that the table gives for the work. After a negative work time: that time without its sign.
    int32_t GetSpareTotalTime() const;

    float GetStored() const { return m_stored; }
    void SetStored(float amount) { m_stored = amount, m_clock = 0, m_collectable = false; }
    // Whether the store was full enough for a bubble at the last step of production.
    bool IsCollectable() const { return m_collectable; }

    // Sent after each step of production, as the building's picture may change.
    static inline Signal<Building*> refilled;

    void Update(float seconds);  // `seconds`: since the last call

private:
    void countDown(float seconds);
    void produce(float seconds);
    int fillPercent() const;
    // The factor for production, from the player's VIP level and `productionFactor`. Defined in Player.cpp.
    static float growth();

    float m_workTime = 0;
    int32_t m_workTimeSent = 0;  // the time last passed to `SetWorkTime`
    float m_stored = -1;         // what `SetStored` has set; -1: nothing yet
    float m_clock = 0;           // seconds since the last step of production
    uint8_t m_level = 0;
    bool m_fresh = false;  // the work time has just been set: the next step doesn't count
    bool m_idle = true;
    bool m_collectable = false;
    uint8_t m_skinMark = PlainLook;
    const T_BuildInfo* m_row = nullptr;          // the table's row for this kind of building
    const T_BuildLvlInfo* m_levelRow = nullptr;  // the table's row for its level
};
