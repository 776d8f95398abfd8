// Records of what heroes wear: equipment, runes, inscriptions, and soul arms with their refinements and
// skills.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

// One level of a piece of equipment or of a rune.
struct T_EquipmentLvlInfo {
    uint16_t Id = 0;   // runes from 4001
    uint8_t kind = 0;  // 3 equipment, 5 runes
    uint8_t Position = 0, Lvl = 0;
    uint16_t SkillId[2] = {};
    int32_t Attack = 0, Hp = 0, Def = 0, Essence = 0, Icon = 0, TxtID = 0;
    int32_t RuneNum = 0, ItemId = 0, ItemCount = 0;
    std::vector<int32_t> FormulaID;
};

struct T_EquipmentInfo {
    uint8_t Position = 0;
    uint8_t index = 0;  // counts from 1
    int32_t NameID = 0;
    std::vector<T_EquipmentLvlInfo> Levels;
};

struct T_InscriptionLvlInfo {
    uint8_t Lvl = 0;
    int32_t Attack = 0, Hp = 0, Crystal = 0, Essence = 0;
    uint16_t LvlMax = 0, StarNeed = 0;
};

struct SoulArmsLVInfo {
    uint16_t Attack = 0, Hp = 0, GS = 0;
    int32_t Cost = 0;
};

struct SoulArmsBaseInfo {
    uint16_t ID = 0, Order = 0;
    std::vector<uint16_t> OpenNeed, Heroneed;
    uint8_t AdvanceLV = 0, Num = 0, AttributeNum = 0;
    std::vector<ItemInfo> BaseItem;
    ItemInfo ItemNeed;
    int32_t NameId = 0, Storytext = 0;
    std::string Image;
};

struct SoulArmsRefineAttrbute {
    uint8_t ID = 0, Quality = 0;
    uint16_t Attack = 0, HP = 0, Tenacity = 0, Hit_DMG = 0, Dodge = 0, Roquet = 0, Crit = 0;
    std::string Image;
};

struct SoulArmsSkillInfo {
    uint16_t Id = 0;
    uint8_t Lvl = 0;
    uint8_t MaxLvl = 0;  // the highest level of this skill
    int32_t Type = 0, NameId = 0, TextId = 0;
    std::vector<uint16_t> SkillID;
    std::string Image;
};

struct SoulArmsRules {
    int32_t Default = 0, MAX = 0, Explimit = 0;
    int16_t Exp = 0, Book = 0, Daygive = 0;
    uint16_t FeatsRefresh = 0, CashRefresh = 0;  // prices of refining
    uint16_t Cash = 0, GiveType = 0, Num = 0;    // prices of skills
};
