// Records of heroes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

enum HeroQuality : uint8_t { QualityGreen, QualityBlue, QualityPurple };

// The hero cache file contains these records unchanged: keep their layout.
struct T_HeroInfo {
    uint16_t Id = 0;
    int8_t Awake = 0, NeedLvl = 0;
    int32_t NameID = 0;
    uint16_t Mark = 0;  // the family: all stages of a hero, which share a figure
    uint16_t Race = 0;  // 12: heroes of the guild, and guild bosses
    uint16_t Natural[4] = {};
    uint8_t Star = 0;
    uint8_t unused = 0;
    int16_t NextID = 0;
    int32_t NeedGold = 0, NeedHonor = 0, DungeonStar = 0;
    int8_t SkillLv_Type = 0;
    uint8_t Attack_Favorite = 0, Attack_Target = 0, Attack_Type = 0, Defense_Type = 0;
    uint8_t Lv_Type = 0, Lv_Kind = 0;
    uint8_t Quality = QualityGreen;
    uint8_t Quality_Kind = 0, Move_Type = 0;
    uint16_t Speed_Type = 0;
    uint8_t UnFight = 0, Career = 0;
    uint16_t MP_gain = 100;
    int32_t MaxLvl = 0, Exp = 0;
    int16_t Skill1 = 0, Attack_Sound = -1;
    char Icon_s[32] = {}, Icon_a[32] = {};
    int32_t Range = 0, Attack_Speed = 1000, Move_Speed = 1000;
    int32_t Attack = 0, Damage_Reduce = 0, HP = 0, MP = 0;
    int32_t Attack_Grow = 0, Defanse_Grow = 0, HP_Grow = 0;
    int32_t Hit_DMG = 0, Roquet = 0, Dodge = 0, Crit = 0, Tenacity = 0;
    uint16_t Crit_Chance = 0, Tenacity_Chance = 0;
    double Quality_Type = 0;
};
static_assert(sizeof(T_HeroInfo) == 200);
static_assert(offsetof(T_HeroInfo, Icon_s) == 64 && offsetof(T_HeroInfo, Range) == 128);
static_assert(offsetof(T_HeroInfo, Quality_Type) == 192);

// The experience that skill levels need. Better heroes need more; pets have their own curve.
struct SkillCurve {
    double Quality_Blue = 0, Quality_Purple = 0;
    std::vector<uint32_t> steps;

    uint8_t level(uint8_t quality, uint32_t experience) const;
    uint32_t upgradeExp(uint8_t quality, uint8_t level) const;
    uint32_t maxExp(uint8_t quality) const;
};
