// What the numbers in the skill table mean (Classes/Data/Skills.h). Two more lists are elsewhere:
// `TargetPolicy` (SceneBattlePolicy.h), how a skill chooses its target, and `E_Battle_State`
// (SceneMagicManager.h), the event that casts it.
#pragma once

#include <cstdint>

// `BufferType`: lasting effects on units. Buffs.cpp applies and undoes them.
namespace Buff {
enum Kind : uint8_t {
    DamageTaken = 1,
    Health = 2,  // at once, in percent of the maximum; raises the dead
    Immune = 3,
    Stun = 4,
    MPGain = 5,
    MP = 6,
    Pace = 7,
    AttackPower = 8,
    LifeSteal = 9,
    Reflect = 10,
    SecondLife = 11,
    AttackSpeed = 12,
    MaxHealth = 13,
    MaxDamage = 14,
    DamageTaken2 = 15,
    Silence = 16,
    NoStun = 17,
    Shield = 18,
    NoSilence = 19,
    HitChance = 20,
    Dodge = 21,
    Critical = 22,
    Tenacity = 23,
    HitDamage = 24,
    Freeze = 25,
    NoFreeze = 26,
    Silence2 = 27,
    NoSilence2 = 28,
    Range = 29,
    Shape = 30,
    Poison = 31,  // or healing; only on heartbeats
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
    MaxRebound = 42,
    Skill = 91,  // casts another skill
};
}

// `Target_Type`: whose units a skill affects.
namespace SkillSide {
enum : uint8_t { Enemies = 0, Own = 1, Both = 2 };
}

// `GameObjectType`: a mask of the units that a skill can hit; 0: the first four, whose bits are the same as
// in `UnitClass`.
namespace SkillHits {
enum : uint8_t {
    Soldiers = 0x1,
    Buildings = 0x2,
    Heroes = 0x4,
    Walls = 0x8,
    DeadHeroes = 0x40,
    DeadSoldiers = 0x80
};
}

// `Cast_Type`: where a skill works.
namespace SkillPlace {
enum : uint8_t {
    Caster = 0,
    AroundCaster = 1,
    Target = 2,        // follows the target
    BeforeCaster = 3,  // in a `SkillShape`, which turns with the caster
    CellOfTarget = 4,
};
}

// `Azimuth`: the shape of the area for `BeforeCaster`.
namespace SkillShape {
enum : uint8_t { Ahead = 1, BothWays = 2, Wide = 3, Cross = 4 };
}

// `Transfer`: the caster jumps to his target, or pulls it to himself.
namespace SkillTransfer {
enum : uint8_t { JumpThere = 2, PullHere = 3 };
}
