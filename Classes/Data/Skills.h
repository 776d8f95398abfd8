// Records of skills, level by level, and of the units that skills summon.
#pragma once

#include <cstdint>
#include <string>

// The value of which a skill's `Enhance` is a percentage.
enum SkillFormula : uint16_t {
    OfPower = 1,       // the caster's attack
    OfHealth = 2,      // the target's full HP
    OfPetAndHero = 3,  // a mix of the attack of a pet and its hero, as the pet's row defines it
};

// Classes/Battle/kernel/SkillValues.h names the numbers of `Target_Type`, `GameObjectType`, `Cast_Type`,
// `Azimuth`, `Transfer` and `BufferType`.
struct T_SkillInfo {
    static constexpr int MostBuffs = 4, MostSummons = 2;

    uint16_t Id = 0;
    uint16_t Mark = 0;  // shared by all levels of a skill
    uint8_t Lvl = 0;
    int32_t NameId = 0, TextId = 0;
    std::string Icon;

    // --- When the skill is cast, and on which targets
    uint8_t Condition = 0;  // the event that casts it: an `E_Battle_State` (SceneMagicManager.h)
    uint8_t Target_Type = 0;
    // 0: the caster doesn't move; 2: he strikes for each hit; other values: he strikes once.
    uint8_t Action = 0;
    // For `OnHealth`: the lowest and the highest percentage of the caster's HP.
    uint8_t Limit1 = 0, Limit2 = 0;
    uint8_t MagicChance = 0;  // the chance in percent that a later pulse hits a unit again
    uint8_t GameObjectType = 0;
    uint8_t Chance = 0;              // the chance of the cast in percent, which some conditions ignore
    uint8_t Attack_Favorite = 0;     // a `TargetPolicy`
    uint8_t Attack_Target = 0;       // 1 ground, 2 air, 3 both
    uint16_t HeroMark = 0;           // affects only this family of heroes; 0: all
    uint16_t Trigger = 0;            // a skill that heroes, guardians and totems cast with it; 0: none
    uint16_t Effecttype = 0;         // the animation of the cast; 0 the usual one, 1 none
    uint16_t Cast_cooldownTime = 0;  // milliseconds
    // How fast it flies to its target, in map units a second; 0: it arrives at once.
    uint16_t Speed = 0;
    uint8_t Cast_Times = 0;     // casts in a battle; 0: any number
    uint8_t cast_distance = 0;  // cells to the target
    uint8_t Cast_Type = 0;
    uint8_t Cast_Range = 0;  // the radius or length of its area in cells
    // The most units that it affects: with one pulse, and in all (0: any number). With `SkillPlace::Caster`
    // and `Target`, the caster or the target isn't counted.
    uint8_t Cast_MaxEffectNum = 0, Cast_MaxNumber = 0;
    uint8_t Azimuth = 0;
    uint8_t HalfWidth = 0;  // how far a strip reaches to the caster's right, in cells
    uint8_t RaceMask = 0;   // the races of heroes that it affects: race r is bit r - 1; 0: all

    // --- What it does
    uint16_t FormulaID = 0;   // a `SkillFormula`
    int16_t Enhance = 0;      // percent; negative heals
    int32_t DamageValue = 0;  // added to the result of the formula
    uint8_t Transfer = 0;
    uint8_t Suck = 0;           // percent of the damage to soldiers and heroes that heal the caster
    uint8_t Apportionment = 0;  // 1: all targets share the damage
    int32_t LastTime = 0;       // milliseconds that its buffs last
    int32_t MagicLastTime = 0;  // milliseconds that the skill itself lasts; 0: it works only once
    // Milliseconds after which the effect of the buffs, or of the skill, is repeated; 0: it isn't repeated.
    uint16_t HeartbeatTime = 0, MagicHeartbeatTime = 0;

    // --- Its buffs
    uint8_t BufferAppend = 0;  // 1: several of them add up on a unit
    uint8_t BufferRepeat = 0;  // 1: each pulse gives the buffs again
    uint8_t BufferEffect = 0;  // the kind by which `DispelMask` finds the buffs
    uint8_t BufferCount = 0;   // how many entries of the next two arrays are used
    uint8_t BufferType[MostBuffs] = {};
    int32_t BufferValue[MostBuffs] = {};
    uint16_t DispelMask = 0;             // removes buffs: `BufferEffect` e is bit e - 1
    uint16_t Summons[MostSummons] = {};  // ids of `T_SummonInfo`; 0: none
};

// A unit that a skill summons.
struct T_SummonInfo {
    uint16_t ID = 0;
    uint16_t HeroID = 0, HeroLvl = 0, SkillLvl = 0, TalentSkillID = 0;  // 0: the summoner's own
    uint8_t BindSite = 1;  // 1: the unit belongs to the summoner's building
    uint8_t Revival = 0;   // 1: the unit's death counts as a loss
    // Milliseconds until it leaves; 0: it stays. If the number ends in 01, it also leaves with its summoner.
    int32_t LastTime = 0;
};
