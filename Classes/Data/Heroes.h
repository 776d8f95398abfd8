// The rows of the table of heroes, and the experience that their skills need.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

enum HeroQuality : uint8_t { QualityGreen, QualityBlue, QualityPurple };

// Heroes' races count from 1: Lampfolk, Mossfolk and Windfolk.
constexpr int RaceCount = 3;
constexpr bool isRace(int race) { return race >= 1 && race <= RaceCount; }

// The hero cache file contains these records unchanged: keep their layout.
struct T_HeroInfo {
    uint16_t Id = 0;
    int8_t Awake = 0, NeedLvl = 0;  // `Awake`: 0 before the awakening; `NeedLvl` isn't used
    int32_t NameID = 0;
    uint16_t Mark = 0;         // the family: the same for all stages of a hero
    uint16_t Race = 0;         // 12: heroes of the guild
    uint16_t Natural[4] = {};  // talents that he has from the beginning
    uint8_t Star = 0;
    uint8_t unused = 0;
    int16_t NextID = 0;  // what he is promoted to; 0: nothing
    // The promotion takes coins and ribbons, and needs stars on the Fog Road. For heroes of the guild
    // `DungeonStar` is their price in the guild's wealth.
    int32_t NeedGold = 0, NeedHonor = 0, DungeonStar = 0;
    int8_t SkillLv_Type = 0;
    // `Attack_Favorite`: a `TargetPolicy`. `Attack_Target`: 1 ground, 2 air, 3 both. `Attack_Type`,
    // `Defense_Type`: classes in assets/tables/damage.xml.
    uint8_t Attack_Favorite = 0, Attack_Target = 0, Attack_Type = 0, Defense_Type = 0;
    // These, `SkillLv_Type`, `Speed_Type`, `Quality_Kind` and `Quality_Type` are factors of his battle power:
    // see Battle::GetHeroBattlePower.
    uint8_t Lv_Type = 0, Lv_Kind = 0;
    uint8_t Quality = QualityGreen;
    // `Move_Type`: 1 walks, 2 flies.
    uint8_t Quality_Kind = 0, Move_Type = 0;
    uint16_t Speed_Type = 0;
    // `UnFight`: 1 if he can't fight, but teaches others or is used up. `Career` isn't used.
    uint8_t UnFight = 0, Career = 0;
    uint16_t MP_gain = 100;                 // how fast he gains MP, in percent
    int32_t MaxLvl = 0, Exp = 0;            // `Exp`: see `lessonFor`
    int16_t Skill1 = 0, Attack_Sound = -1;  // `Skill1`: the skill's family; `Attack_Sound` -1: none
    char Icon_s[32] = {}, Icon_a[32] = {};  // head and whole figure
    // `Range`: cells. `Attack_Speed`: milliseconds between two blows. `Move_Speed`: map units a second.
    int32_t Range = 0, Attack_Speed = 1000, Move_Speed = 1000;
    // Values at level 1. `Damage_Reduce`: damage that he is spared, in 1/10000. `MP` isn't used.
    int32_t Attack = 0, Damage_Reduce = 0, HP = 0, MP = 0;
    int32_t Attack_Grow = 0, Defanse_Grow = 0, HP_Grow = 0;  // added for each further level
    // How blows end. The chance that a blow misses is the target's `Dodge` minus the attacker's `Roquet`, in
    // 1/10000. For a critical blow, the attacker's `Crit` and the target's `Tenacity` are each turned into a
    // chance (1,000 points: 50 percent), and the second is subtracted from the first. A critical blow does
    // 1.5 times the damage; `Hit_DMG`, in 1/10000, is added to this factor. `Crit_Chance` and
    // `Tenacity_Chance` aren't used.
    int32_t Hit_DMG = 0, Roquet = 0, Dodge = 0, Crit = 0, Tenacity = 0;
    uint16_t Crit_Chance = 0, Tenacity_Chance = 0;
    double Quality_Type = 0;

    // Returns the skill experience that he gives to a hero of this family: twice as much within his own.
    int32_t lessonFor(int32_t family) const { return Mark == family ? 2 * Exp : Exp; }
    bool canBePromoted(int level) const { return NextID && level >= MaxLvl; }
    bool canWearSoulArms() const { return Quality == QualityPurple && Awake; }
    bool canClimbPeaks(int level) const {
        constexpr int awakening = 2, from = 200;  // the stage of awakening and the level that he needs
        return Awake >= awakening && !NextID && level >= from;
    }
};
static_assert(sizeof(T_HeroInfo) == 200);
static_assert(offsetof(T_HeroInfo, Icon_s) == 64 && offsetof(T_HeroInfo, Range) == 128);
static_assert(offsetof(T_HeroInfo, Quality_Type) == 192);

// The experience that skill levels need. Better heroes need more; pets have their own curve.
struct SkillCurve {
    // Factors by which `steps` grow for blue and purple heroes. Green heroes need the steps as they are.
    double Quality_Blue = 0, Quality_Purple = 0;
    // The total experience at which each level ends. The highest level has an entry, too, though it doesn't
    // end.
    std::vector<uint32_t> steps;

    uint8_t level(uint8_t quality, uint32_t experience) const;  // counts from 1
    uint32_t upgradeExp(uint8_t quality, uint8_t level) const;  // the experience at which this level ends
    uint32_t maxExp(uint8_t quality) const;  // the experience at which the highest level begins
};
