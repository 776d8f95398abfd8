// The events of a battle. The display, the recorder and tests listen to them, but can't change the battle: it
// takes the same course without them. Each event comes when it happens, with the unit as it is then: the path
// of one that walks, for instance, is in `unit.path`.
//
//     struct Counter : BattleView {
//         using BattleView::on;
//         void on(const battle::Falls& e) override { ++fallen[e.unit.camp]; }
//     };
//
// First comes Begins, then Enters for the units that are there, then frame by frame what happens, last Ends.
// Units may be kept until Ends, also dead ones. Their `primaryId` is unique in the battle; `gameObject` is
// the record whose node shows them, or null. Positions are in map units, but buildings have the cell of their
// first corner. Replays send the events that videos contain; their units only have values that can be seen.
//
// A frame is a thirtieth of a second; at double speed two come at a time. So animations run on by themselves,
// and an event corrects them.
#pragma once

#include <array>
#include <cstdint>

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/GameStates.h"

struct T_SkillInfo;

namespace battle {

struct Begins {  // listeners forget the last battle
    E_Game_State mode;
};
struct Frame {
    uint16_t number;
    uint32_t time;  // milliseconds since the battle began
};
struct Ends {  // forget the units: they are deleted soon
    E_Game_State mode;
};

// --- Coming and going

// A unit belongs to the battle from now on. Soldiers and heroes may enter at any time.
struct Enters {
    const CBaseObject& unit;
    int32_t value = 0;         // what a building stores, or the id of its hero
    uint16_t boundHeroes = 0;  // a tower: its `TowerLevels`, packed; a totem: the kind of its hero
};
// The levels of the bonuses that a tower gets from its heroes, by the heroes' quality. Videos store them
// packed.
using TowerLevels = std::array<uint8_t, 3>;
constexpr uint16_t packed(const TowerLevels& levels) {
    return uint16_t(levels[0] * 256 + levels[1] * 16 + levels[2]);
}
constexpr TowerLevels unpacked(uint32_t levels) {
    return {uint8_t(levels >> 8), uint8_t(levels >> 4 & 15), uint8_t(levels & 15)};
}
// A unit's HP were set, or its maximum has changed, so its health bar has to be drawn anew.
struct HealthChanges {
    const CBaseObject& unit;
};
// The unit is dead. The event of its last blow or spell came before. It may return.
struct Falls {
    const CBaseObject& unit;
};
// The unit leaves the battle without being killed: a pet after its hero, or a summoned hero whose time is
// over or whose summoner has died.
struct Leaves {
    const CBaseObject& unit;
};
struct Returns {
    const CBaseObject& unit;
    int32_t hp;
    bool atOnce = true;  // false: a skill revives the unit after a while
};

// --- Moving

// Its path is new: `unit.path` from `unit.pathCursor` to `unit.pathLength`. It jumps to negated points, at
// three times its pace.
struct Walks {
    const CBaseSoldier& unit;
    Point from{-1, -1}, to{-1, -1};  // cells; (-1, -1) if the path wasn't searched
};
struct Stops {
    const CBaseObject& unit;
    bool forgetsWay = true;  // false: it keeps its path, and may go on later
};
struct GoesOn {  // a unit that has stopped continues along its path
    const CBaseSoldier& unit;
};
struct Appears {  // a unit is moved to another position at once
    const CBaseObject& unit;
};
struct Aims {  // a unit that has just entered has chosen its target
    const CBaseSoldier& unit;
    const CBaseObject& target;
};

// --- Blows

// A unit strikes another. Of the events Rebounds, Hits, Falls or Returns (of the target), and GainsMP, those
// that apply follow in this order. Events of skills may come in between; they name their skill.
struct Strikes {
    const CBaseObject& unit;
    const CBaseObject& target;
    E_GameAttack_State result;
    int32_t drained = 0;  // HP that the attacker gains from this blow
};
struct Hits {
    const CBaseObject& unit;
    const CBaseObject& target;
    E_GameAttack_State result;
    int64_t damage;  // the HP that the target loses; negative: healing
    int32_t robbed;  // loot from this damage
    Point cell;
    bool area;  // from a shell, which may hit several units
    bool trap;  // from a trap
};
struct Rebounds {
    const CBaseObject& unit;  // the attacker, to whom damage was reflected
    int64_t damage;
    uint16_t skill = 0;
};
struct GainsMP {
    const CBaseObject& unit;  // `mp` already has the new value
    uint16_t skill = 0;       // the skill that gave the MP; 0 for blows, and for guardians
};
struct Shoots {  // the shells land later
    const CBaseObject& tower;
    const CBaseObject& target;
    Point cell;
    uint8_t shells;
    uint8_t frames;  // frames until the first shell lands
};

// --- Skills and buffs. `key` is the same from the cast to the end of a spell, except in replays; a caster
// runs each skill once at a time.

struct Casts {
    const CBaseObject& unit;
    const CBaseObject& target;
    const T_SkillInfo& skill;
    uint32_t key;
    Point cell;
    uint32_t flight;  // milliseconds that the skill is seen flying; it may take effect earlier
    bool shown;       // false: without an animation
};
struct Pulses {  // a spell that works at intervals takes effect
    const CBaseObject& unit;
    const T_SkillInfo& skill;
    uint32_t key;
};
struct SpellEnds {
    const CBaseObject& unit;
    const CBaseObject* target;
    uint16_t skill;
};
struct SpellMoves {  // the player drags a spell that he has cast
    const CBaseObject& spell;
};
struct SpendsMP {  // a unit casts its skill, which takes its MP
    const CBaseObject& unit;
    uint16_t skill;
};
struct Hurts {  // a skill or buff damages or heals a unit; for blows see `Hits`
    const CBaseObject& unit;
    const CBaseObject* by;  // null for poison and the like
    const T_SkillInfo& skill;
    E_GameAttack_State result;
    int64_t damage;  // negative heals
    int32_t robbed = 0;
};
// A unit may have several buffs of a kind, even from the same caster and skill. When a unit dies, all its
// buffs end without an event.
struct BuffBegins {
    const CBaseObject& unit;
    const T_SkillInfo& skill;
    uint32_t key;
    uint8_t kind;   // a `Buff::Kind` (SkillValues.h)
    int32_t value;  // most often percent
};
struct BuffEnds {
    const CBaseObject& unit;
    const T_SkillInfo& skill;
    uint32_t key;
    uint8_t kind;
};
struct ChangesShape {
    const CBaseObject& unit;
    uint16_t hero;  // kind of the hero that the unit now looks like
};

}  // namespace battle

class BattleView {
public:
    virtual ~BattleView() = default;

    virtual void on(const battle::Begins&) {}
    virtual void on(const battle::Frame&) {}
    virtual void on(const battle::Ends&) {}
    virtual void on(const battle::Enters&) {}
    virtual void on(const battle::HealthChanges&) {}
    virtual void on(const battle::Falls&) {}
    virtual void on(const battle::Leaves&) {}
    virtual void on(const battle::Returns&) {}
    virtual void on(const battle::Walks&) {}
    virtual void on(const battle::Stops&) {}
    virtual void on(const battle::GoesOn&) {}
    virtual void on(const battle::Appears&) {}
    virtual void on(const battle::Aims&) {}
    virtual void on(const battle::Strikes&) {}
    virtual void on(const battle::Hits&) {}
    virtual void on(const battle::Rebounds&) {}
    virtual void on(const battle::GainsMP&) {}
    virtual void on(const battle::Shoots&) {}
    virtual void on(const battle::Casts&) {}
    virtual void on(const battle::Pulses&) {}
    virtual void on(const battle::SpellEnds&) {}
    virtual void on(const battle::SpellMoves&) {}
    virtual void on(const battle::SpendsMP&) {}
    virtual void on(const battle::Hurts&) {}
    virtual void on(const battle::BuffBegins&) {}
    virtual void on(const battle::BuffEnds&) {}
    virtual void on(const battle::ChangesShape&) {}
};

// The views that get the events of one battle. Battle.cpp has the functions.
class BattleViews {
public:
    BattleViews(std::initializer_list<BattleView*> views = {});
    void add(BattleView* view);
    void remove(BattleView* view);
    template <class Event>
    void tell(const Event& event) const {
        for (BattleView* view : m_views) view->on(event);
    }

private:
    std::vector<BattleView*> m_views;
};
