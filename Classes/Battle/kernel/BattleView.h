// What a battle tells. The display, the recorder and tests listen, as many as like; none of them can answer,
// so a battle takes the same course with and without them. Each event comes at the moment when it happens,
// and units are as they are then: where one walks, for instance, stands in its path.
//
//     struct Counter : BattleView {
//         using BattleView::on;
//         void on(const battle::Falls& e) override { ++fallen[e.unit.camp]; }
//     };
//
// Begins comes first, then Enters for everybody who is there, then Frame by Frame what happens, last Ends.
// Units may be kept until Ends, also the fallen ones: their `primaryId` is unique in the battle, `gameObject`
// is the record whose node shows them, and null for those whom nobody shows. Places are in map units; only
// buildings have the cell of their first corner. Replays of recorded battles tell the same events, with units
// that know no more than what can be seen.
//
// Frames are a thirtieth of a second, at double speed two come at a time: whoever animates follows by himself
// and takes a new event as a correction.
#pragma once

#include <cstdint>

#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/GameStates.h"

struct T_SkillInfo;

namespace battle {

struct Begins {  // forget all that was shown
    E_Game_State mode;
};
struct Frame {
    uint16_t number;
    uint32_t time;
};
struct Ends {  // its units are gone when this returns
    E_Game_State mode;
};

// --- Coming and going

// Stands where it is now, with full bars. Soldiers and heroes may come at any time.
struct Enters {
    const CBaseObject& unit;
    int32_t value = 0;   // what a building stores
    uint16_t bound = 0;  // levels of the heroes in a tower; the hero in a totem
};
// Its maximum HP have changed: the bar has to be drawn anew.
struct HealthChanges {
    const CBaseObject& unit;
};
// Dead, after its last blow or spell has been told. It may return.
struct Falls {
    const CBaseObject& unit;
};
// Gone without a fight: a pet after its hero, a summoned hero whose time is over.
struct Leaves {
    const CBaseObject& unit;
};
struct Returns {
    const CBaseObject& unit;
    int32_t hp;
    bool atOnce = true;  // on the spot where it fell; else after a while, by a skill
};

// --- Moving

// Its path is new: `unit.path` from `unit.pathCursor` to `unit.pathLength`. It jumps to negated points, at
// three times its pace.
struct Walks {
    const CBaseSoldier& unit;
    Point from{-1, -1}, to{-1, -1};  // cells; none for somebody who goes straight to a point
};
struct Stops {
    const CBaseObject& unit;
    bool forgetsWay = true;  // else it goes on later
};
struct GoesOn {  // along the rest of its path
    const CBaseSoldier& unit;
};
struct Appears {  // somewhere else
    const CBaseObject& unit;
};
struct Aims {  // a unit that has just entered has chosen its target
    const CBaseSoldier& unit;
    const CBaseObject& target;
};

// --- Blows

// A blow falls. Its parts follow in this order, each only if there is one: Rebounds, Hits, Returns, GainsMP;
// between them may come what skills make of it, which name their skill.
struct Strikes {
    const CBaseObject& unit;
    const CBaseObject& target;
    E_GameAttack_State result;
    int32_t drained = 0;  // what the attacker healed by it
};
struct Hits {
    const CBaseObject& unit;
    const CBaseObject& target;
    E_GameAttack_State result;
    int64_t damage;  // taken off its HP already; negative heals
    int32_t robbed;
    Point cell;
    bool area;  // one of several that a shell hits
    bool trap;  // something went off, nobody aimed
};
struct Rebounds {
    const CBaseObject& unit;  // who struck, and now takes it
    int64_t damage;
    uint16_t skill = 0;
};
struct GainsMP {
    const CBaseObject& unit;  // with its MP as they are now
    uint16_t skill = 0;       // 0: for a blow
};
struct Shoots {  // it lands later
    const CBaseObject& tower;
    const CBaseObject& target;
    Point cell;
    uint8_t shells;
    uint8_t frames;  // until the first lands
};

// --- Skills and buffs. `key` is the same from the cast to the end of a spell; one caster has one of each
// skill.

struct Casts {
    const CBaseObject& unit;
    const CBaseObject& target;
    const T_SkillInfo& skill;
    uint32_t key;
    Point cell;
    uint32_t flight;  // milliseconds until it arrives
    bool shown;       // else it happens unseen
};
struct Pulses {
    const CBaseObject& unit;
    const T_SkillInfo& skill;
    uint32_t key;
};
struct SpellEnds {
    const CBaseObject& unit;
    const CBaseObject* target;
    uint16_t skill;
};
struct SpellMoves {  // the player drags it
    const CBaseObject& spell;
};
struct SpendsMP {  // for its skill
    const CBaseObject& unit;
    uint16_t skill;
};
struct Hurts {
    const CBaseObject& unit;
    const CBaseObject* by;  // nobody for poison and the like
    const T_SkillInfo& skill;
    E_GameAttack_State result;
    int64_t damage;  // negative heals
    int32_t robbed = 0;
};
// A unit may bear several of one kind, each with its key or skill. When it dies all end without a word.
struct BuffBegins {
    const CBaseObject& unit;
    const T_SkillInfo& skill;
    uint32_t key;
    uint8_t kind;   // 4 stuns, 18 shields, 36 hides: the kinds stand in Buffs.cpp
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
    uint16_t hero;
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

// Everybody who listens to one battle.
class BattleViews {
public:
    BattleViews(std::initializer_list<BattleView*> views = {}) : m_views(views) {}
    void add(BattleView* view) { m_views.push_back(view); }
    void remove(BattleView* view) { std::erase(m_views, view); }
    template <class Event>
    void tell(const Event& event) const {
        for (BattleView* view : m_views) view->on(event);
    }

private:
    std::vector<BattleView*> m_views;
};
