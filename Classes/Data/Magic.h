// Records of the spells that players cast in battles, and of their levels.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct T_MagicLvlInfo {
    uint8_t spell = 0;  // the spell's id
    uint8_t index = 0;  // place in `T_MagicInfo::Levels`, from 0
    // What it takes to learn the next level: a level of the Spell Kitchen, seconds, and coins.
    uint8_t UpgradeBuildLevel = 0;
    int32_t UpgradeTime = 0, UpgradeGold = 0;
    int32_t Gold = 0;                // price in coins to cook the spell once
    int32_t NameID = 0, TextId = 0;  // ids of the texts: its name, and what it does

    int32_t SkillID = 0;    // the skill that does the spell's work in battles
    int32_t MagicTime = 0;  // seconds that the spell lasts
    // The other values change nothing in battles; the game at most shows them. Those of type float are
    // factors: 0.3 is shown as 30 percent.
    float Assault = 0, RestorationBlood = 0, BuildAssault = 0;        // damage, healing, damage to buildings
    int32_t FixedAssault = 0, FixedBlood = 0, FixedBuildAssault = 0;  // the same three, in HP
    float AddSpeed = 0, AddMove = 0, AddAttack = 0;  // bonuses on attack speed, walking speed and attack
    float ReduceAttack = 0, ReduceBlood = 0;         // what enemies lose of their attack and HP
    float DOT = 0;                                   // damage in each second
    int32_t Range = 0;                               // cells
    int32_t EffectTime = 0;                          // milliseconds
    int16_t Invincible = 0;                          // seconds without damage
    int32_t ResurrectionNum = 0, Num = 0;            // how many units it revives, and summons
};

struct T_MagicInfo {
    uint8_t SkillID = 0;     // the spell's id, not that of a skill
    uint8_t BuildLevel = 0;  // level of the Spell Kitchen that opens the spell
    // `Coexist`: a group of spells. While one of them lasts, the others can't be cast. Against the guild's
    // boss, they can't be cast for `CoexistCD` seconds instead.
    uint8_t Coexist = 0, CoexistCD = 0;
    uint8_t BroadcastID = 0;  // how its sound is played (`SpellLook::SoundMode`)
    bool Hide = false;        // whether the spell can't be cooked
    int32_t SoundID = 0;
    std::string ImageIcon;
    std::vector<T_MagicLvlInfo> Levels;
    // The values that the spell's page shows, in order. PropRoomFrame.cpp names their numbers.
    std::vector<int32_t> Display;
};
