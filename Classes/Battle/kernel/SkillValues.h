// What the numbers in the skill table mean (Classes/Data/Skills.h). Two more lists are elsewhere:
// `TargetPolicy` (SceneBattlePolicy.h), how a skill chooses its target, and `E_Battle_State`
// (SceneMagicManager.h), the event that casts it.
#pragma once

#include <cstdint>

// `BufferType`: lasting effects on units. Buffs.cpp applies and undoes them. If no comment says otherwise,
// `BufferValue` is the percentage by which a buff raises a value; immunities and the like don't use it.
//
// A kind with a number at its end (`Immune2`) has the same effect as the one without, but ends on its own.
namespace Buff {
enum Kind : uint8_t {
    DamageTaken = 1,
    Health = 2,  // at once, percent of the maximum HP that are lost; negative heals, and raises the dead
    Immune = 3,
    Stun = 4,
    MPGain = 5,
    MP = 6,  // percent of the full MP, at once and on heartbeats
    Pace = 7,
    AttackPower = 8,
    LifeSteal = 9,  // percent of the damage dealt that heal the unit
    // Percent of the damage that is reflected; if the buff has no duration, only of the next hit.
    Reflect = 10,
    SecondLife = 11,
    AttackSpeed = 12,
    MaxHealth = 13,
    MaxDamage = 14,  // the most HP that one hit can take
    DamageTaken2 = 15,
    Silence = 16,
    NoStun = 17,
    Shield = 18,  // blocks the next buff of an enemy; returns after a heartbeat
    NoSilence = 19,
    HitChance = 20,  // this and the next four are added to the unit's `roquet`, `dodge`, `crit`, …
    Dodge = 21,
    Critical = 22,
    Tenacity = 23,
    HitDamage = 24,
    Freeze = 25,
    NoFreeze = 26,
    Silence2 = 27,
    NoSilence2 = 28,
    Range = 29,   // cells
    Shape = 30,   // the kind of another hero, whose shape and skill the unit gets
    Poison = 31,  // damage or healing on heartbeats, as strong as the skill's `Enhance` says
    NoDrain = 32,
    NoBlinding = 33,
    NoStumbling = 34,
    NoTarget = 35,
    Hidden = 36,
    NoStun2 = 37,
    Immune2 = 38,
    Hold = 39,
    NoHold = 40,
    NoStun3 = 41,
    MaxRebound = 42,  // the most HP that reflected damage can take at once
    Skill = 91,       // id of another skill, which the unit casts at once
};
}

// `Target_Type`: whose units a skill affects.
namespace SkillSide {
enum Side : uint8_t { Enemies = 0, Own = 1, Both = 2 };
}

// `GameObjectType`: a mask of the units that a skill can hit; 0: the first four, whose bits are the same as
// in `UnitClass`.
namespace SkillHits {
enum Class : uint8_t {
    Soldiers = 0x1,
    Buildings = 0x2,
    Heroes = 0x4,
    Walls = 0x8,
    DeadHeroes = 0x40,  // dead heroes and dead soldiers: only those of the caster's side
    DeadSoldiers = 0x80
};
}

// `Cast_Type`: where a skill works.
namespace SkillPlace {
enum Place : uint8_t {
    Caster = 0,
    AroundCaster = 1,
    Target = 2,        // follows the target
    BeforeCaster = 3,  // in a `SkillShape`, which turns with the caster
    CellOfTarget = 4,  // where the target was at the cast
};
}

// `Azimuth`: the shape of the area for `BeforeCaster`.
namespace SkillShape {
enum Shape : uint8_t {
    Ahead = 1,     // a strip
    BothWays = 2,  // a strip ahead and behind
    Wide = 3,      // the caster's direction, and the next one on either side
    Cross = 4,     // ahead, behind, left and right
};
}

// `Transfer`: the caster jumps to his target, or pulls it to himself.
namespace SkillTransfer {
enum Transfer : uint8_t { JumpThere = 2, PullHere = 3 };
}
