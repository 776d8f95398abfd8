// The kinds of buildings and their levels.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

// Buildings that the player must have before he can build one more of another kind.
struct NumLimCondition {
    int16_t Lvl = 0;  // the level that these buildings need
    uint16_t BuildId = 0;
    int16_t Num = 0;  // how many of these buildings are needed
};

struct BuildingDepend {
    int32_t First = 0;   // id of a building
    int32_t Second = 0;  // its level; in `Number_Of_Buildings` a number of buildings
};

// A level of a kind of building.
struct T_BuildLvlInfo {
    uint8_t Lvl = 0;  // from 1

    // --- What the upgrade to this level takes: time, and the first of these prices that isn't 0, in the order
    // coins, dew, sparks, the guild's wealth, the item. In the guild's domain, `Upgrade_Gold` is the guild's
    // wealth.
    uint32_t Upgrade_Time = 0;     // seconds
    uint32_t Upgrade_Gold = 0;     // coins
    uint32_t Upgrade_Crystal = 0;  // dew
    uint32_t Upgrade_Honor = 0;    // the guild's wealth
    uint32_t Upgrade_Point = 0;    // sparks
    uint16_t UpgradeItemId = 0, UpgradeItemNum = 0;
    std::vector<BuildingDepend> UpgradeCondition;  // buildings that the player needs for this level

    // --- What the building gives
    std::vector<BuildingDepend> Evolution;     // what a building of this level can be turned into
    std::map<uint16_t, uint16_t> BuildingNum;  // by building: how many the player can have at this level
    uint8_t Resource_Type = 0;                 // not used
    uint8_t Resurrection = 0;                  // percent by which dead heroes' recovery time is shorter
    uint8_t HeroAddin = 0;                     // percent more HP and attack for the hero who stands in it
    uint8_t Attack_Percent = 0;  // for a building without attack: the damage in percent of the target's HP
    int32_t Resource_Productivity = 0;  // per hour
    int32_t Resources_Stored = 0;
    int32_t Soldiers_Total_Number = 0;  // room for soldiers, in units of `T_SoldierInfo::Space`
    int32_t Hero_Max_Number = 0;        // room for heroes
    int32_t MaxBuyMagicKind = 0;        // room for different spells
    int16_t Shorten_Time = 0;           // percent by which soldiers' training time is shorter
    int16_t Hp_Amplification = 0;       // percent more HP, in modes with `buildingHealth` (GameStates.h)
    uint32_t Fighting_Power = 0;        // what it adds to the town's battle power

    // --- Its attack and defence. Ranges are in cells.
    uint32_t Defense_Attack_Speed = 0;  // milliseconds between two blows
    int32_t Defense_Range = 0, Defense_Hp = 0, Defense_Attack = 0;
    // A tower doesn't aim at targets nearer than this; a trap goes off when an enemy is this near.
    uint8_t Defense_Range2 = 0;
    // The classes of its attack and armour in assets/tables/damage.xml.
    uint8_t Defense_Attack_Type = 0, Defense_Type = 0;
    int16_t Defense_Numerical = 0;  // by how much damage to the building is reduced, in 1/10000
    int16_t Trigger_count = 0;      // how often a Carved Post goes off; 0: any number
    // For towers: War_Type x 10 + AOE_Type. From 10 on, AOE_Type 1 hits units around the tower, and 2 fires
    // shells. Other towers hit one target.
    uint8_t WarAoeType = 0;
    uint8_t AOE_Range = 0;        // the radius of a shell
    uint8_t AOE_Number = 0;       // how many units a shell, or a blow at units around the tower, can hit
    uint8_t Attack_Favorite = 0;  // a `TargetPolicy`
    uint8_t Attack_Target = 0;    // 1: ground, 2: air, 3: both
    // Masks of `UnitClass`, which are the same at all levels of a building. 0: soldiers and heroes.
    uint8_t Detonate = 0;        // who sets off a trap
    uint8_t GameObjectType = 0;  // whom the building hits
    uint16_t SkillID = 0;        // cast by a trap when it goes off; Carved Posts have their hero's skill
    // `T_HeroInfo` explains these values.
    uint32_t Hit_DMG = 0, Roquet = 0, Dodge = 0, Crit = 0, Tenacity = 0;
    int16_t Crit_Chance = 0, Tenacity_Chance = 0;  // not used
};

struct T_BuildInfo {
    uint16_t Id = 0;
    int16_t DependBaseId = 0;  // what this building has evolved from; 0: it hasn't evolved
    // `Size`: width in tiles of 2 x 2 cells, with the path around it. `Type` and `SubType`: see HouseKinds.h.
    uint8_t Size = 0, Type = 0, SubType = 0;
    // In map cells: width of the building, width of the path around it, and of the ring outside the path
    // where enemies can't be set down.
    uint8_t Lattice1 = 0, Lattice2 = 0, Lattice3 = 0;
    int32_t NameId = 0, TextId = 0;  // its name, and a text about it
    // Numbers in the sound table; `Choose_Sound` is played when the player taps the building.
    int16_t Choose_Sound = 0, Attack_Sound = 0, Death_Sound = 0, Hit_Sound = 0;
    std::vector<T_BuildLvlInfo> Levels;  // from level 1
    // The buildings that are needed for a further one of this kind: by its number, from 2.
    std::map<uint16_t, std::vector<NumLimCondition>> Conditions;

    // Where the number of buildings of a kind is limited, an evolved tower counts as what it was before.
    uint16_t countsAs() const { return DependBaseId ? uint16_t(DependBaseId) : Id; }
};
