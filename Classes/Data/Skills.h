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

struct T_SkillInfo {
    uint16_t Id = 0;
    uint16_t Mark = 0;  // shared by all levels of a skill
    uint8_t Lvl = 0;
    int32_t NameId = 0, TextId = 0;
    std::string Icon;

    // When the skill is cast, and on which targets. Classes/Battle/kernel/SkillValues.h names the numbers of
    // `Target_Type`, `GameObjectType`, `Cast_Type`, `Azimuth`, `Transfer` and `BufferType`. `Condition`: an
    // `E_Battle_State` (SceneMagicManager.h). `Action`: 0: the caster doesn't move; 2: he strikes for each
    // hit; other values: he strikes once.
    uint8_t Condition = 0, Target_Type = 0, Action = 0;
    // `Limit1`, `Limit2`: for `OnHealth`, from which to which percentage of the caster's HP.
    // `Chance`: the chance of the cast in percent, which some conditions ignore. `MagicChance`: the chance in
    // percent that a later pulse hits a unit again.
    uint8_t Limit1 = 0, Limit2 = 0, MagicChance = 0, GameObjectType = 0, Chance = 0;
    // `Attack_Favorite`: a `TargetPolicy`. `Attack_Target`: 1 ground, 2 air, 3 both.
    uint8_t Attack_Favorite = 0, Attack_Target = 0;
    // `HeroMark`: affects only this family of heroes; 0: all. `Trigger`: a skill that heroes, guardians and
    // totems cast with it; 0: none. `Effecttype`: the animation of the cast; 0 the usual one, 1 none.
    uint16_t HeroMark = 0, Trigger = 0, Effecttype = 0;
    // `Cast_cooldownTime`: milliseconds. `Speed`: how fast the skill flies to its target, in map units a
    // second; 0: it arrives at once.
    uint16_t Cast_cooldownTime = 0, Speed = 0;
    // `Cast_Times`: casts in a battle; 0: any number. `cast_distance`: cells to the target. `Cast_Range`: the
    // radius or length of its area in cells.
    uint8_t Cast_Times = 0, cast_distance = 0, Cast_Type = 0, Cast_Range = 0;
    // The most units that it affects: `Cast_MaxEffectNum` with one pulse, `Cast_MaxNumber` in all (0: any
    // number). With `SkillPlace::Caster` and `Target`, the caster or the target isn't counted.
    uint8_t Cast_MaxEffectNum = 0, Cast_MaxNumber = 0;
    uint8_t Azimuth = 0;
    uint8_t HalfWidth = 0;  // how far a strip reaches to the caster's right, in cells
    uint8_t RaceMask = 0;   // the races of heroes that it affects: race r is bit r - 1; 0: all

    // Effects of the skill.
    uint16_t FormulaID = 0;   // SkillFormula
    int16_t Enhance = 0;      // percent; negative heals
    int32_t DamageValue = 0;  // added to the result of the formula
    // `Suck`: percent of the damage to soldiers and heroes that heal the caster. `Apportionment`: 1 if all
    // targets share the damage.
    uint8_t Transfer = 0, Suck = 0, Apportionment = 0;
    // In milliseconds. `LastTime`: how long its buffs last. `MagicLastTime`: how long the skill itself lasts;
    // 0: it works only once. `HeartbeatTime`, `MagicHeartbeatTime`: the time after which the effect of the
    // buffs or of the skill is repeated; 0: it isn't repeated.
    int32_t LastTime = 0, MagicLastTime = 0;
    uint16_t HeartbeatTime = 0, MagicHeartbeatTime = 0;
    // `BufferAppend`: 1 if several of its buffs add up on a unit. `BufferRepeat`: 1 if each pulse gives them
    // again. `BufferEffect`: the kind by which `DispelMask` finds them.
    uint8_t BufferAppend = 0, BufferRepeat = 0, BufferEffect = 0;
    uint8_t BufferCount = 0;  // how many entries of the next two arrays are used
    uint8_t BufferType[4] = {};
    int32_t BufferValue[4] = {};
    uint16_t DispelMask = 0;   // removes buffs: `BufferEffect` e is bit e - 1
    uint16_t Summons[2] = {};  // rows of `T_SummonInfo`; 0: none
};

// A unit that a skill summons. Its kind, levels and talent are those of the summoner if they are 0.
struct T_SummonInfo {
    uint16_t ID = 0, HeroID = 0, HeroLvl = 0, SkillLvl = 0, TalentSkillID = 0;
    // `BindSite`: 1 if it belongs to the summoner's building. `Revival`: 1 if its death counts as a loss.
    uint8_t BindSite = 1, Revival = 0;
    // Milliseconds until it leaves; 0: stays. If the number ends in 01, it also leaves with its summoner.
    int32_t LastTime = 0;
};
