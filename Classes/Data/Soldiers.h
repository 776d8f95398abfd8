// Records of soldiers and their levels.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct SoldierDepend {
    int32_t id = 0;     // another kind of soldier
    int32_t level = 0;  // the level that this kind needs
};

struct T_SoldierLvlInfo {
    uint8_t Lvl = 0;  // from 1
    int32_t Attack = 0, HP = 0;
    // `T_HeroInfo` explains these values. `Crit_Chance` and `Tenacity_Chance` aren't used.
    int32_t Hit_DMG = 0, Roquet = 0, Dodge = 0, Crit = 0, Tenacity = 0;
    uint16_t Crit_Chance = 0, Tenacity_Chance = 0;
    int32_t BuildTime = 0, BuildCrystal = 0;    // seconds and dew to train one soldier
    int32_t UpgradeTime = 0, UpgradeMoney = 0;  // seconds and coins for the next level
    int32_t TextId = 0;                         // id of a text about the soldier
    int32_t donate_Value = 0;                   // what one soldier counts for a task of the Notice Board
};

struct T_SoldierInfo {
    uint8_t Id = 0;
    int32_t NameId = 0;
    uint8_t Space = 0;                          // space that a soldier needs in the barracks
    uint8_t Range = 0;                          // cells
    uint8_t Attack_Type = 0, Defense_Type = 0;  // classes in assets/tables/damage.xml
    // `Range_Target`: how he chooses among targets in range; `Attack_Favorite`: whom he walks to if there is
    // none. Both are a `TargetPolicy`. `Attack_Target` and `Move_Type`: 1 ground, 2 air, 3 both.
    uint8_t Attack_Favorite = 0, Attack_Target = 0, Range_Target = 0, Move_Type = 0;
    // `Damage_Reduce`: damage that he is spared, in 1/10000. `Move_Speed`: map units a second.
    // `Attack_Speed`: milliseconds between two blows.
    uint16_t Damage_Reduce = 0, Move_Speed = 0, Attack_Speed = 0;
    int16_t Death_Sound = 0, Attack_Sound = 0, Hit_Sound = 0, Birth_Sound = 0;
    std::string Icon_s, Icon;  // a small and a large picture
    std::vector<T_SoldierLvlInfo> levels;
    std::vector<SoldierDepend> needs;  // what the player needs before he can train this kind
};
