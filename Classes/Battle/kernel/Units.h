// The units of a battle: heroes, soldiers, pets, guardians, buildings and spells.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/HouseKinds.h"

class GameObject;
struct T_BuildInfo;
struct T_BuildLvlInfo;

enum E_Game_Camp_State : uint8_t { CampDefender = 0, CampAttacker = 1 };
constexpr E_Game_Camp_State enemyOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? CampDefender : CampAttacker;
}

enum E_GameAttack_State : uint8_t { AttackMissed = 0, AttackHit = 1, AttackCritical = 2 };

enum class UnitType : int8_t {
    None = 0,
    Building = 2,  // walls and traps too
    Soldier = 3,
    Hero = 4,
    Spell = 5,  // one that the player has cast stands on the map like a unit
    Pet = 6,
    Protector = 10,
};

// Effects on a unit, and what makes it immune to them. Several buffs of one kind share a flag.
enum UnitStatus : uint32_t {
    Hidden = 0x1,    // enemies can't choose it, not even with area spells
    NoTarget = 0x2,  // enemies can't choose it, but area spells hit it
    Immune = 0x4,
    Immune2 = 0x8,
    BuffShield = 0x10,  // blocks the next enemy buff
    Transformed = 0x20,
    Stunned = 0x40,
    NoStun = 0x80,
    NoStun2 = 0x100,
    NoStun3 = 0x200,
    Frozen = 0x400,
    NoFreeze = 0x800,
    Held = 0x1000,
    NoHold = 0x2000,
    Silenced = 0x4000,
    NoSilence = 0x8000,
    Silenced2 = 0x10000,
    NoSilence2 = 0x20000,
    NoDrain = 0x40000,       // keeps its MP
    NoBlinding = 0x80000,    // keeps its aim
    NoStumbling = 0x100000,  // keeps its dodge

    CantAct = Stunned | Frozen | Held,
    CantCast = Silenced | Silenced2,
    TakesNothing = Immune | Immune2,
};

namespace battle {
// Kinds of movement. `CBaseObject::targets` is a mask of them.
enum Movement : uint8_t { OnGround = 1, InAir = 2 };
}  // namespace battle

enum class MoveState : uint8_t {
    Idle,
    Moving,
    Jumping,  // over a wall
    Stopped,  // keeps its path, and may go on later
};

// The sum of a unit's buffs.
struct Modifiers {
    double move = 1, attackSpeed = 1, attack = 1, damageTaken = 1, gainMP = 1;  // factors
    uint16_t restoreHP = 0;  // heals the unit by this percentage of the damage that it deals
    int32_t hpPercent = 0;   // added to its maximum HP
    // Battle time when the shield was lost; 0: no shield is lost; `ShieldReturns`: it is back after a
    // heartbeat.
    int32_t shieldLost = 0;
    static constexpr int32_t ShieldReturns = -1;
    uint16_t reflectOnce = 0;  // percent of the next hit that is reflected
    int16_t reflect = 0;       // percent of every hit that is reflected
    int32_t maxDamage = 0;     // most damage of one hit; 0: no limit
    int32_t maxRebound = -1;   // most reflected damage it takes at once; -1: no limit
    // Added to the values of the same names in `CBaseObject`.
    int32_t roquet = 0, dodge = 0, crit = 0, tenacity = 0, hitDamage = 0;
    uint8_t range = 0;  // cells
};

class CBaseObject {
public:
    explicit CBaseObject(UnitType type) : type(type) {}
    CBaseObject(const CBaseObject&) = delete;
    CBaseObject& operator=(const CBaseObject&) = delete;
    virtual ~CBaseObject() = default;

    // --- Who it is
    UnitType type;
    int8_t kind = -1;     // a building: its `HouseType`; others: -UnitType; -1 before the set-up
    uint8_t subType = 0;  // a building's second number; `HouseKind` is `kind` * 100 + `subType`
    E_Game_Camp_State camp = CampDefender;
    uint16_t primaryId = 0;  // unique in the battle
    uint16_t objectId = 0;   // a building's or hero's id, as the mode numbers them
    uint16_t staticId = 0;   // row of the hero, soldier or building table
    uint8_t level = 0;
    int64_t ownerId = 0;  // of heroes and guardians
    uint16_t mark = 0;    // the hero's family
    uint8_t race = 0;
    // For fights with the race that the unit's own race beats, in percent. `raceBonus`: more damage to that
    // race. `raceResist`: less damage from it.
    uint16_t raceBonus = 0, raceResist = 0;
    GameObject* gameObject = nullptr;  // what the display shows; the battle only passes it on

    // --- Where it is. Buildings have the cell of their first corner, others a place in map units.
    double x = 0, y = 0;
    uint8_t direction = 0;             // 0 to 7: 0 south, 2 west, 4 north, 6 east
    const T_BuildInfo* row = nullptr;  // only for buildings
    const T_BuildLvlInfo* lvlRow = nullptr;

    // --- How strong it is
    // `fullHp`: the maximum without buffs, for buildings also without what skins and heroes add.
    int32_t hp = 0, maxHp = 0, fullHp = 0;
    int32_t attack = 0;
    int16_t damageReduce = 0;                   // damage that it is spared, in 1/10000
    uint8_t attackClass = 0, defenseClass = 0;  // for the damage factors in `ParaManager`
    uint32_t attackInterval = 0;                // milliseconds
    // Chances in 1/10000: an attacker's `roquet` lowers the target's `dodge`, and a target's `tenacity` the
    // chance for a critical hit. `crit` and `tenacity` are levels, from which the chances are computed.
    // `hitDamage` adds 1/10000 each to the factor of critical hits.
    int32_t roquet = 0, dodge = 0, crit = 0, tenacity = 0, hitDamage = 0;
    uint16_t mp = 0, mpGain = 100;         // gain in percent
    int32_t extraHp = 0, extraAttack = 0;  // from a hero's equipment, until the set-up adds them
    uint16_t skillId = 0;  // the skill that it casts by itself; for a tower a row of the talent table
    Modifiers buffs;
    uint32_t status = 0;  // flags of `UnitStatus`

    // --- Whom it fights
    // How it chooses targets (`TargetPolicy`). Buildings only use `favourite`; other units use it if `policy`
    // finds no target in range.
    uint8_t policy = 0, favourite = 0;
    uint8_t targets = 0;                  // the kinds of `battle::Movement` that it reaches
    uint8_t moveKind = battle::OnGround;  // its `battle::Movement`, or `Released`: no longer in the battle
    uint8_t minRange = 0, baseRange = 0;  // cells
    CBaseObject* target = nullptr;
    CBaseObject* hatred = nullptr;   // once this can't be a target, the unit chooses a new one
    battle::Point attackCell{0, 0};  // the side of a large target that it goes for
    // Battle time when it last struck, and when it last looked for a path. If it is dead, `lastAttack` is the
    // time of the skill that will revive it.
    uint32_t lastAttack = 0, lastPath = 0;

    // --- What has happened to it
    uint16_t currentSkill = 0;  // the skill it casts now; 0: none
    // Percent of its HP with which it will be revived, as a negative number; 0: it won't be revived.
    int32_t reviving = 0;
    bool secondLife = false;  // the unit is revived at once when it dies
    bool lossCounted = false;
    uint8_t uses = 0;  // how often a totem has cast its skill
    enum : uint8_t {
        Ordinary = 0,
        PresetHP = 1,  // a boss: the mode has set its HP, and it counts as a building
        Summoned = 10,
    } origin = Ordinary;

    static constexpr uint8_t Released = 255;
    static constexpr uint16_t MaxMP = 10000;

    bool is(UnitType t) const { return type == t; }
    bool isHero() const { return kind == -int8_t(UnitType::Hero); }
    // Heroes, soldiers, and units that aren't set up yet.
    bool isCreature() const { return isHero() || kind == -int8_t(UnitType::Soldier) || kind == -1; }
    bool isWall() const { return kind * 100 + subType == int(HouseKind::HedgeWall); }
    bool isTower() const { return kind == int(HouseType::Defence) && !isWall(); }
    uint8_t range() const { return uint8_t(baseRange + buffs.range); }
    uint8_t GetNodeWidth() const;  // cells of its footprint
    uint8_t GetBaseWidth() const;  // with the free ring around it
    battle::Point position() const { return {float(x), float(y)}; }
    void setPosition(battle::Point at) { x = at.x, y = at.y; }

    bool GetIsDead() const { return hp == 0 && reviving == 0; }
    bool getAction() const { return hp >= 1 && !(status & CantAct); }
    // Whether the unit can be a target.
    bool GetLockon() const { return hp >= 1 && !(status & (Hidden | NoTarget)); }
    // After a blow a unit rests. It can't strike before its first interval of a battle has passed.
    bool restsAt(uint32_t time) const { return lastAttack != 0 && !canStrikeAt(time); }
    bool canStrikeAt(uint32_t time) const { return time >= lastAttack + getAttackSpeed(); }
    // The race as one bit, for filters; 0 for units without race bonuses.
    uint8_t GetRace() const;
    // `value`: the `repress` of a `QZ_Hero_Data`.
    void SetRepress(uint16_t value) { raceBonus = value / 256, raceResist = value % 256; }

    // --- HP and MP. Functions with a result return the actual change.
    int64_t DamageHP(int64_t amount);         // negative heals
    int64_t ReboundDamageHP(int64_t amount);  // for reflected damage, which `maxRebound` limits
    int32_t restoreHP(int64_t dealt);         // heals by `buffs.restoreHP` percent of the damage dealt
    uint16_t AddMP(int amount);               // changed by `mpGain` and buffs
    void ModifyMP(int16_t amount);            // exactly this amount
    bool getMPFull() const { return mp >= MaxMP; }

    // --- Values with all that buffs add
    uint32_t getAttackSpeed() const;
    double getDamage_Reduce() const;  // the part of damage that it takes
    int32_t GetRoquetChance() const { return roquet + buffs.roquet; }
    int32_t GetDodgeChance() const { return dodge + buffs.dodge; }
    int16_t GetCritChance() const { return chance(crit + buffs.crit); }
    int16_t GetTenacityChange() const { return chance(tenacity + buffs.tenacity); }
    double GetHitDamage() const;  // damage factor of a critical hit

    void clear();  // forgets buffs and `status`

private:
    static int16_t chance(int32_t level);  // in 1/10000
};

// A unit that walks. The path is fixed in size, so that walking allocates nothing.
class CBaseSoldier final : public CBaseObject {
public:
    using CBaseObject::CBaseObject;

    struct MovePoint {
        int16_t x = 0, y = 0;  // map units; negated: jump there
    };
    static constexpr int MaxPoints = 30;

    CBaseSoldier* bound = nullptr;  // the hero's pet, the pet's hero
    uint16_t siteId = 0;            // building of a hero, barracks of a soldier, primary id of a pet's hero
    uint8_t skillLevel = 0;
    uint8_t GetSkillLevel() const { return skillLevel ? skillLevel : uint8_t(1); }
    uint16_t talentSkillId = 0, talentId = 0;  // as in `QZ_Hero_Data`
    std::vector<uint16_t> talents;             // skills that are cast at events (`E_Battle_State`)
    int32_t manaDivisor = 0;  // of a guardian: divides the MP that he gains; 0: he gains none
    bool casting = false;     // a guardian casts at this moment, and can't begin another cast meanwhile
    uint8_t slot = 0;         // a hero's road in the arena
    uint16_t speed = 0;       // hundredths of a map unit a frame

    MoveState moveState = MoveState::Idle;
    uint8_t pathCursor = 0, pathLength = 0;
    std::array<MovePoint, MaxPoints> path{};

    bool IsMoving() const { return moveState == MoveState::Moving || moveState == MoveState::Jumping; }
    bool IsJump() const { return moveState == MoveState::Jumping; }
    void Stop() { moveState = MoveState::Stopped; }
    void ResumeMove() { moveState = MoveState::Moving; }
    void AddMovePoint(battle::Point at);  // ignored when the path is full
    void ClearPath();
    // Return the end of the path, and the point to which the unit goes now, in map units; `NoPoint` without a
    // path.
    battle::Point GetMoveTarget() const;
    battle::Point GetNextPoint() const;
    static constexpr battle::Point NoPoint{-42, -42};

    int16_t GetMoveSpeed() const;  // `speed` with all that buffs add
    void SetSelfDir(battle::Point to) { direction = GetDir(position(), to); }
    static uint8_t GetDir(battle::Point from, battle::Point to);  // returns a value for `direction`

    void Run();  // one frame of walking or jumping

private:
    battle::Point pointAt(int i) const;
};

class CBaseBuilding final : public CBaseObject {
public:
    CBaseBuilding() : CBaseObject(UnitType::Building) {}

    // False for a hidden porch, which can't be attacked. Its heroes still see enemies from there.
    bool shown = true;
    int32_t value = 0;   // what it stores, or the id of its hero
    int32_t robbed = 0;  // loot that was taken from it so far
};

// Return the unit as one that walks, or as a building; null if it is something else.
inline CBaseSoldier* walker(CBaseObject* unit) {
    return unit && unit->type != UnitType::Building && unit->type != UnitType::Spell
               ? static_cast<CBaseSoldier*>(unit)
               : nullptr;
}
inline CBaseBuilding* building(CBaseObject* unit) {
    return unit && unit->is(UnitType::Building) ? static_cast<CBaseBuilding*>(unit) : nullptr;
}
