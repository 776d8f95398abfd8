// Records of the spells that players cast in battles, and of their levels.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_MagicLvlInfo {
    uint8_t spell = 0, index = 0;   // index counts from 0
    uint8_t UpgradeBuildLevel = 0;  // level of the Spell Kitchen to learn the next level
    // `Gold`: coins to cook the spell once. `UpgradeTime`, `UpgradeGold`: seconds and coins to learn the next
    // level.
    int32_t Gold = 0, UpgradeTime = 0, UpgradeGold = 0;
    int32_t NameID = 0, TextId = 0;
    // Most of the next values are only shown; `SkillID` is the skill that does the work. `Display` lists
    // which of them the spell's page shows. Those of type float are factors.
    int16_t Invincible = 0;
    float Assault = 0, RestorationBlood = 0, BuildAssault = 0;  // damage, healing, damage to buildings
    int32_t FixedAssault = 0, FixedBlood = 0, FixedBuildAssault = 0;
    // `Range`: cells. `MagicTime`: seconds that the spell lasts. `EffectTime`: milliseconds.
    int32_t Range = 0, MagicTime = 0, EffectTime = 0;
    float AddSpeed = 0, AddMove = 0, AddAttack = 0, ReduceAttack = 0, ReduceBlood = 0, DOT = 0;
    // `ResurrectionNum`: units that it revives. `Num`: units that it summons.
    int32_t ResurrectionNum = 0, Num = 0, SkillID = 0;
};

struct T_MagicInfo {
    uint8_t SkillID = 0;  // the spell's id
    // `BuildLevel`: level of the Spell Kitchen that it needs. `Coexist`: a group of spells: while one of them
    // lasts, the others can't be cast. `CoexistCD`: for how many seconds they can't be cast against the
    // guild's boss. `BroadcastID`: how its sound is played (`SpellLook::SoundMode`).
    uint8_t BuildLevel = 0, Coexist = 0, CoexistCD = 0, BroadcastID = 0;
    bool Hide = false;  // whether the spell can't be cooked
    int32_t SoundID = 0;
    std::string ImageIcon;
    std::vector<T_MagicLvlInfo> Levels;
    std::vector<int32_t> Display;  // which values the spell's screens show, in order
};
