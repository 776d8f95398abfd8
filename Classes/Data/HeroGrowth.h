// Records of how heroes grow: awakening, skins, totem skills, fates, camps, peak levels and relics (hallows);
// and the bonuses that buildings get from their heroes.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

// What a hero gains besides his levels: indices in arrays of bonuses. `T_HeroSkinAttribute` and the table of
// fates number them from 1. `T_HeroInfo` explains the values.
enum HeroBonus {
    BonusHP,
    BonusAttack,
    BonusTenacity,   // against critical blows
    BonusHitDamage,  // for the damage of critical blows
    BonusDodge,
    BonusRoquet,  // against the dodging of others
    BonusCritical,
    BonusSkillLevel,  // only from his fate
};
constexpr int HeroBonusCount = BonusCritical + 1;  // without `BonusSkillLevel`

// --- Awakening and skins

// What it takes to awaken a hero.
struct T_HeroAwakeInfo {
    uint16_t Id = 0, NextId = 0;  // the hero's kind before and after the awakening
    uint16_t LevelNeed = 0;       // the level that he needs
    ItemInfo ItemNeed;
    uint16_t HeroNeed = 0;        // the family of the heroes who are used up
    uint8_t HeroNeedCount = 1;    // how many of them
    uint8_t OtherNeedKind = 0;    // not used
    int32_t OtherNeed = 0;        // red ink
    int32_t HeroChipInstead = 0;  // keepsakes that replace one of these heroes; 0: they can't
};

struct T_HeroSkinInfo {
    int32_t SkinId = 0;
    int32_t Mark = 0;              // the family of heroes who can wear it
    int32_t Text1 = 0, Text2 = 0;  // name and description
    // The skin's price: `ItemNum` of `Item`, or `ComItemNum` of the item that all skins share; 0: that item
    // doesn't pay for this skin.
    int32_t ComItemNum = 0, ItemNum = 0, Item = 0;
    int32_t TryItem = 0, TryItemTime = 0;  // the item that lends the skin, and for how many seconds
    std::string BigIcon, SmallIcon;
};

struct T_HeroSkinAttribute {
    int32_t kind = 0;  // a `HeroBonus` + 1
    int32_t value = 0;
};

// A level of a skin. `GS`: battle power, which isn't used. `costs`: the price of the next level.
struct T_HeroSkinUpLvl {
    int32_t Lv = 0, GS = 0;
    std::vector<T_HeroSkinAttribute> attributes;
    std::vector<T_ResourcesItem> costs;
};

// All levels of a skin. The items in `costs` have no id: the player pays with one of the kinds in `Item`.
struct T_HeroSkinUp {
    uint8_t Id = 0;
    int32_t Mark = 0, SkinId = 0;
    std::vector<int32_t> Item;
    std::vector<T_HeroSkinUpLvl> Levels;
};

struct HeroSkinLvlInfo {  // the level that a player has of a skin
    uint16_t skin = 0;
    uint8_t level = 0;
};

// A skill of a Carved Post, or the one that it has for a kind of hero.
struct HeroTotemSkill {
    uint16_t Id = 0, Mark = 0;  // `Id`: of the skill, or the hero's kind; `Mark`: the skill's family
    uint8_t Skill_Lv = 0;
    int32_t NameId = 0, TextId = 0;
};

// --- Fate

// The fate of a family of heroes.
struct T_HeroFateInfo {
    uint8_t Type = 0, Map = 0;  // `Type`: the list of its levels; `Map`: the valley that it belongs to
    uint16_t HeroMark = 0;
    std::string Image_A, Image_B;  // before and after awakening
    ItemInfo ItemNeed;             // so many of this item replace one of the hero's keepsake items
};

struct T_HeroFateLvInfo {
    static constexpr int SkillLevels = BonusSkillLevel + 1;

    uint8_t Lv = 0;
    uint8_t Type = 0;    // what the level adds: a `HeroBonus` + 1; `SkillLevels`: levels of the hero's skill
    uint8_t HeroNO = 0;  // how many of the hero's keepsake items the next level takes
    int32_t Data = 0;    // how much the level adds
    // Points that all fates of the map together need for the next level; 0: this is the last.
    int32_t Fate = 0;
    int32_t power = 0;  // battle power of this level and all before it
    std::vector<Goods> costs;
};

// A chapter of a map's story. It opens when the player has met `NeedNo` families of the map's heroes, and
// gives an item.
struct T_HFMapChapterInfo {
    int32_t NeedNo = 0, StoryId = 0;
    ItemInfo GiveItem;
};

// A map of fates: on the screen, a valley from which hero families come.
struct T_HeroFateMapInfo {
    uint8_t ID = 0;
    int32_t NameId = 0;
    std::string Image;
    std::vector<T_HFMapChapterInfo> chapters;
};

// --- Camps and their guardians

struct T_HeroCampLvlInfo {
    // `level`: the guardian's level. `aLv`: the level of the values from `Attack` to `Crit`; `RepressLv` and
    // `CaSkill` have levels of their own.
    uint16_t level = 0, aLv = 0;
    // What each hero of the camp gains.
    int32_t Attack = 0, HP = 0, Tenacity = 0, Hit_DMG = 0, Dodge = 0, Roquet = 0, Crit = 0;
    struct {
        int32_t level = 0, raceBonus = 0, raceResist = 0;  // both bonuses in percent; see `CBaseObject`
    } RepressLv;
    int32_t RepressText = 0;  // explains `RepressLv`
    struct {
        int32_t level = 0, skill = 0;
    } CaSkill;
    std::vector<T_ResourcesItem> Resources;  // for the next level
};

// A race (camp) of heroes, and its guardian.
struct T_HeroCamp {
    uint16_t TypeId = 0;
    int32_t NameID = 0, CaHeroText = 0;
    int32_t CaMP = 0;            // the higher, the slower the guardian gains MP
    int32_t CaRe = 0;            // the race that this one is stronger than
    int32_t EffectId = 0;        // the guardian's animation on screens
    std::string Icon_s, Icon_a;  // small, and the whole figure
    std::vector<T_HeroCampLvlInfo> Levels;
};

struct T_HeroClipExChangeInfo {                     // heroes that players get for keepsakes
    uint8_t KindID = 0;                             // the page on which the heroes are offered
    std::map<uint16_t, int32_t> HeroChipNum;        // price in keepsakes, by hero
    std::vector<std::pair<uint16_t, bool>> heroes;  // in the order of the file; true: recommended
};

// A hero's page in the manual, where collected pieces are swapped for his keepsake.
struct T_HeroManualInfo {
    uint16_t Id = 0, ExchangeNum = 0;  // `ExchangeNum`: price in pieces; 0: no swap
    int32_t Item = 0, LegendID = 0;    // `Item`: his keepsake; `LegendID`: his story
    std::vector<int32_t> FromID;       // texts: where he can be found
};

// --- Hallows, peak levels, heroes in buildings

struct T_Hallow;
// A level of a relic. Each level of each relic has an id of its own.
struct HallowEquipment {
    uint8_t Id = 0;
    uint8_t NextId = 0;             // id of the next level; 0: this is the last
    uint8_t step = 0;               // the level, from 1
    int32_t Merit = 0;              // price of the next level in thanks
    int32_t BattlePower = 0;        // not used
    int32_t Desc = 0;               // text
    std::vector<uint16_t> SkillId;  // cast by the hero who wears it
    const T_Hallow* hallow = nullptr;
};

// A relic of the town, which is lent to awakened heroes.
struct T_Hallow {
    uint8_t Id = 0;
    uint8_t MaxEquippedNumber = 0;  // how many heroes can wear it at a time
    uint16_t UnlockId = 0;          // what unlocks the relic: a `HeroHallows::Condition`
    int32_t UnlockNumber = 0;       // see there
    int32_t NameId = 0, openDesc = 0;
    std::string Icon, UIIcon;
    std::map<uint8_t, HallowEquipment> equipment;  // its levels, by id
};

constexpr int StepsOfPeak = 6;

// A peak level, which heroes reach after their last normal one. Each peak has `StepsOfPeak` of them.
struct TopLevelInfo {
    int32_t ID = 0;                  // the peak level, from 1
    int32_t NeedExp = 0;             // peak experience that this level takes
    int32_t Lv = 0;                  // the number of the peak
    std::string Icon, ShowLv, Text;  // `ShowLv`: the level as text; `Text` isn't used
    int32_t Attack = 0, HP = 0, Roquet = 0, Tenacity = 0, Hit_DMG = 0, Dodge = 0, Crit = 0;
    int32_t StageAttack = 0, StageHP = 0;  // only in the last step of a peak; not used
    int32_t value = 0;                     // the value of the row's last attribute
    int32_t GS = 0;                        // battle power
    std::vector<Goods> Cost;
};

// What a tower gains from the heroes who look after it. Values are percentages unless the comment says more.
struct T_BuildingBindHeroLevelInfo {
    uint8_t Type2 = 0;  // the heroes' quality
    uint8_t level = 0;
    uint8_t Shells_Number = 0;    // shells of a salvo
    int32_t Exp = 0;              // what the heroes together need; see `StaticDB::GetHeroBindBuildingExp`
    int32_t AOE_Number = 0;       // further targets of a shell
    int32_t Attack_Favorite = 0;  // a `TargetPolicy`
    int32_t Defense_Hp = 0;
    int32_t Defense_Range = 0;    // in cells
    int32_t Harm_Heroes = 0;      // damage to heroes
    int32_t Defense_Attack2 = 0;  // how much more damage the tower's target takes, from all who hit it
    int32_t AOE_Range = 0;        // in cells
    int32_t Fired_2Shots = 0;     // percent of the tower's shots that are salvos
    int32_t Defense_Attack = 0, Defense_Attack_Speed = 0;
    int32_t SkillId = 0;
    // Texts: what this level does for the tower, and what the next one does, or that there is none.
    int32_t TextId = 0, NameId = 0;
};

// `Type1`: the tower, as `towerKind` numbers it. `Type2`: the heroes' quality.
struct T_BuildingBindHeroInfo {
    uint8_t Type1 = 0, Type2 = 0;
    std::vector<T_BuildingBindHeroLevelInfo> Levels;
};
