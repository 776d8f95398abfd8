// Records of skills: those of heroes, soldiers and towers, level by level, and the units that skills summon.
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

    // When the skill is cast, and on which targets.
    uint8_t Condition = 0, Target_Type = 0, Action = 0;
    uint8_t Limit1 = 0, Limit2 = 0, MagicChance = 0, GameObjectType = 0, Chance = 0;
    uint8_t Attack_Favorite = 0, Attack_Target = 0;
    uint16_t HeroMark = 0, Trigger = 0, Effecttype = 0;
    uint16_t Cast_cooldownTime = 0, Speed = 0;
    uint8_t Cast_Times = 0, cast_distance = 0, Cast_Type = 0, Cast_Range = 0;
    uint8_t Cast_MaxEffectNum = 0, Cast_MaxNumber = 0;
    uint8_t Azimuth = 0;    // angle of the area that the skill hits
    uint8_t HalfWidth = 0;  // half the width of that area, rounded up
    uint8_t RaceMask = 0;   // race r is bit r - 1

    // Effects of the skill.
    uint16_t FormulaID = 0;  // SkillFormula
    int16_t Enhance = 0;     // percent; negative heals
    int32_t DamageValue = 0;
    uint8_t Transfer = 0, Suck = 0, Apportionment = 0;
    int32_t LastTime = 0, MagicLastTime = 0;
    uint16_t HeartbeatTime = 0, MagicHeartbeatTime = 0;
    uint8_t BufferAppend = 0, BufferRepeat = 0, BufferEffect = 0;
    uint8_t BufferCount = 0;  // how many entries of the next two arrays are used
    uint8_t BufferType[4] = {};
    int32_t BufferValue[4] = {};
    uint16_t DispelMask = 0;  // effect e is bit e - 1
    uint16_t Summons[2] = {};
};

struct T_SummonInfo {
    uint16_t ID = 0, HeroID = 0, HeroLvl = 0, SkillLvl = 0, TalentSkillID = 0;
    uint8_t BindSite = 1, Revival = 0;
    int32_t LastTime = 0;
};
