// Records of how heroes grow: awakening, skins, totem skills, fates, camps, peak levels and relics (hallows);
// and the bonuses that buildings get from their heroes.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

// --- Awakening and skins

struct T_HeroAwakeInfo {
    uint16_t Id = 0, NextId = 0, LevelNeed = 0;
    ItemInfo ItemNeed;
    uint16_t HeroNeed = 0;  // the hero who is used up
    uint8_t HeroNeedCount = 1, OtherNeedKind = 0;
    int32_t OtherNeed = 0, HeroChipInstead = 0;
};

struct T_HeroSkinInfo {
    int32_t SkinId = 0, Mark = 0;  // `Mark`: the family of heroes who can wear it
    int32_t Text1 = 0, Text2 = 0, ComItemNum = 0, ItemNum = 0, Item = 0, TryItem = 0, TryItemTime = 0;
    std::string BigIcon, SmallIcon;
};

// The attributes, in the order of `kind` and of all sums: hit points, attack, tenacity, hit damage, dodge,
// roquet, critical strike.
struct T_HeroSkinAttribute {
    int32_t kind = 0;  // 1 to 7
    int32_t value = 0;
};

struct T_HeroSkinUpLvl {
    int32_t Lv = 0, GS = 0;
    std::vector<T_HeroSkinAttribute> attributes;
    std::vector<T_ResourcesItem> costs;
};

struct T_HeroSkinUp {
    uint8_t Id = 0;
    int32_t Mark = 0, SkinId = 0;
    std::vector<int32_t> Item;
    std::vector<T_HeroSkinUpLvl> Levels;
};

struct HeroSkinLvlInfo {  // a skin that a player owns
    uint16_t skin = 0;
    uint8_t level = 0;
};

struct HeroTotemSkill {
    uint16_t Id = 0, Mark = 0;
    uint8_t Skill_Lv = 0;
    int32_t NameId = 0, TextId = 0;
};

// --- Fate

struct T_HeroFateInfo {
    uint8_t Type = 0, Map = 0;
    uint16_t HeroMark = 0;
    std::string Image_A, Image_B;
    ItemInfo ItemNeed;
};

struct T_HeroFateLvInfo {
    uint8_t Lv = 0, Type = 0, HeroNO = 0;
    int32_t Data = 0, Fate = 0;
    int32_t power = 0;  // battle power of this level and all before it
    std::vector<Goods> costs;
};

struct T_HFMapChapterInfo {
    int32_t NeedNo = 0, StoryId = 0;
    ItemInfo GiveItem;
};

struct T_HeroFateMapInfo {
    uint8_t ID = 0;
    int32_t NameId = 0;
    std::string Image;
    std::vector<T_HFMapChapterInfo> chapters;
};

// --- Camps and their guardians

struct T_HeroCampLvlInfo {
    uint16_t level = 0, aLv = 0;
    int32_t Attack = 0, HP = 0, Tenacity = 0, Hit_DMG = 0, Dodge = 0, Roquet = 0, Crit = 0;
    struct {
        int32_t level = 0, raceBonus = 0, raceResist = 0;  // both bonuses in percent; see `CBaseObject`
    } RepressLv;
    int32_t RepressText = 0;
    struct {
        int32_t level = 0, skill = 0;
    } CaSkill;
    std::vector<T_ResourcesItem> Resources;
};

struct T_HeroCamp {
    uint16_t TypeId = 0;
    int32_t NameID = 0, CaHeroText = 0, CaMP = 0, CaRe = 0, EffectId = 0;
    std::string Icon_s, Icon_a;
    std::vector<T_HeroCampLvlInfo> Levels;
};

struct T_HeroClipExChangeInfo {  // heroes that players get for keepsakes
    uint8_t KindID = 0;
    std::map<uint16_t, int32_t> HeroChipNum;
    std::vector<std::pair<uint16_t, bool>> heroes;  // in the order of the file; true: recommended
};

struct T_HeroManualInfo {
    uint16_t Id = 0, ExchangeNum = 0;
    int32_t Item = 0, LegendID = 0;
    std::vector<int32_t> FromID;
};

// --- Hallows, peak levels, heroes in buildings

struct T_Hallow;
struct HallowEquipment {
    uint8_t Id = 0, NextId = 0;
    uint8_t step = 0;  // counts from 1
    int32_t Merit = 0, BattlePower = 0, Desc = 0;
    std::vector<uint16_t> SkillId;
    const T_Hallow* hallow = nullptr;
};

struct T_Hallow {
    uint8_t Id = 0, MaxEquippedNumber = 0;
    uint16_t UnlockId = 0;
    int32_t UnlockNumber = 0, NameId = 0, openDesc = 0;
    std::string Icon, UIIcon;
    std::map<uint8_t, HallowEquipment> equipment;
};

struct TopLevelInfo {
    int32_t ID = 0, NeedExp = 0;
    int32_t Lv = 0;  // the same for all rows of a stage
    std::string Icon, ShowLv, Text;
    int32_t Attack = 0, HP = 0, Roquet = 0, Tenacity = 0, Hit_DMG = 0, Dodge = 0, Crit = 0;
    int32_t StageAttack = 0, StageHP = 0;  // only in the last row of a stage
    int32_t value = 0;                     // the value of the row's last attribute
    int32_t GS = 0;
    std::vector<Goods> Cost;
};

struct T_BuildingBindHeroLevelInfo {
    uint8_t Type2 = 0, level = 0, Shells_Number = 0;
    int32_t Exp = 0, AOE_Number = 0, Attack_Favorite = 0, Defense_Hp = 0, Defense_Range = 0, Harm_Heroes = 0;
    int32_t Defense_Attack2 = 0, AOE_Range = 0, Fired_2Shots = 0, Defense_Attack = 0,
            Defense_Attack_Speed = 0;
    int32_t SkillId = 0, TextId = 0, NameId = 0;
};

struct T_BuildingBindHeroInfo {
    uint8_t Type1 = 0, Type2 = 0;
    std::vector<T_BuildingBindHeroLevelInfo> Levels;
};
