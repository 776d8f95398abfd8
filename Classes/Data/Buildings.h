// The kinds of buildings and their levels.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

struct NumLimCondition {
    int16_t Lvl = 0;  // the level that these buildings need
    uint16_t BuildId = 0;
    int16_t Num = 0;  // how many of these buildings are needed
};

struct BuildingDepend {
    int32_t First = 0;   // building
    int32_t Second = 0;  // level
};

struct T_BuildLvlInfo {
    uint8_t Lvl = 0;
    // What the upgrade to this level takes.
    uint32_t Upgrade_Time = 0, Upgrade_Gold = 0, Upgrade_Crystal = 0, Upgrade_Honor = 0, Upgrade_Point = 0;
    uint16_t UpgradeItemId = 0, UpgradeItemNum = 0;
    std::vector<BuildingDepend> UpgradeCondition, Evolution;
    std::map<uint16_t, uint16_t> BuildingNum;  // by building: how many the player can have at this level
    // What the building gives.
    uint8_t Resource_Type = 0, Resurrection = 0, HeroAddin = 0, Attack_Percent = 0;
    int32_t Resource_Productivity = 0;  // per hour
    int32_t Resources_Stored = 0;
    int32_t Soldiers_Total_Number = 0, Hero_Max_Number = 0, MaxBuyMagicKind = 0;
    int16_t Shorten_Time = 0, Hp_Amplification = 0;
    uint32_t Fighting_Power = 0;
    // Combat values.
    uint32_t Defense_Attack_Speed = 0;
    int32_t Defense_Range = 0, Defense_Hp = 0, Defense_Attack = 0;
    uint8_t Defense_Range2 = 0, Defense_Attack_Type = 0, Defense_Type = 0;
    int16_t Defense_Numerical = 0, Trigger_count = 0;
    uint8_t WarAoeType = 0;  // War_Type x 10 + AOE_Type
    uint8_t AOE_Range = 0, AOE_Number = 0, Attack_Favorite = 0, Attack_Target = 0;
    uint8_t Detonate = 0, GameObjectType = 0;  // the same at all levels of a building
    uint16_t SkillID = 0;
    uint32_t Hit_DMG = 0, Roquet = 0, Dodge = 0, Crit = 0, Tenacity = 0;
    int16_t Crit_Chance = 0, Tenacity_Chance = 0;
};

struct T_BuildInfo {
    uint16_t Id = 0;
    int16_t DependBaseId = 0;
    uint8_t Size = 0, Type = 0, SubType = 0;
    uint8_t Lattice1 = 0, Lattice2 = 0, Lattice3 = 0;  // footprint in map cells
    int32_t NameId = 0, TextId = 0;
    int16_t Choose_Sound = 0, Attack_Sound = 0, Death_Sound = 0, Hit_Sound = 0;
    std::vector<T_BuildLvlInfo> Levels;
    // The buildings that are needed for a further one of this kind: by its number, from 2.
    std::map<uint16_t, std::vector<NumLimCondition>> Conditions;
};
