// Records of what heroes wear: equipment, runes, inscriptions, and soul arms with their refinements and
// skills.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"

// One level of an inscription (a line of a verse) or of a rune.
struct T_EquipmentLvlInfo {
    uint16_t Id = 0;   // of the item. Up to `LastLine` (ItemKinds.h) it is a line of a verse, else a rune
    uint8_t kind = 0;  // an `E_ItemGroup`: `InscriptionGroup` or `RuneGroup`
    // `Position`: the line of the verse, 1 to 4; 0 for runes, which take all four.
    uint8_t Position = 0, Lvl = 0;
    uint16_t SkillId[2] = {};  // taught by a whole verse, or by the rune
    // `Essence`: red ink to make a line of this level, or to make a better rune out of runes of this level.
    // `Icon`: the same for all lines of one verse. `Def` and `TxtID` aren't used.
    int32_t Attack = 0, Hp = 0, Def = 0, Essence = 0, Icon = 0, TxtID = 0;
    // Only for runes. `RuneNum`: how many runes of this level make one of the next level. `ItemId`,
    // `ItemCount`: the item that the player needs besides these runes; `ItemId` 0: none.
    int32_t RuneNum = 0, ItemId = 0, ItemCount = 0;
    // Ids of the lines that are exchanged for one rune of this level, an entry for each line; {0}: there is
    // no such exchange.
    std::vector<int32_t> FormulaID;
};

// An inscription or a rune, with all its levels.
struct T_EquipmentInfo {
    uint8_t Position = 0;  // the same as `Position` of each of its levels
    int32_t NameID = 0;
    std::vector<T_EquipmentLvlInfo> Levels;
};

// A level of a hero's versecraft.
struct T_InscriptionLvlInfo {
    uint8_t Lvl = 0;
    // `Attack`, `Hp`: what the hero gains. `Crystal`, `Essence`: dew and blue ink for this level.
    int32_t Attack = 0, Hp = 0, Crystal = 0, Essence = 0;
    // `LvlMax`: the highest level of lines and runes that he can carry; 0: he can't carry any. `StarNeed`:
    // stars that he needs.
    uint16_t LvlMax = 0, StarNeed = 0;
};

// A level of a soul arm: what the hero gains, and its battle power (`GS`).
struct SoulArmsLVInfo {
    uint16_t Attack = 0, Hp = 0, GS = 0;
    int32_t Cost = 0;  // soul arms points for the next level
};

// A kind of soul arm.
struct SoulArmsBaseInfo {
    // `Order`: its position on screens.
    uint16_t ID = 0, Order = 0;
    // Families of heroes. `OpenNeed`: heroes who have to be awakened before the soul arm can be found.
    // `Heroneed`: heroes who can be given to promote the soul arm.
    std::vector<uint16_t> OpenNeed, Heroneed;
    // `AdvanceLV`: its highest level, at which it can be promoted. `Num`: heroes that the promotion takes.
    // `AttributeNum`: how many refinements it has after the promotion.
    uint8_t AdvanceLV = 0, Num = 0, AttributeNum = 0;
    std::vector<ItemInfo> BaseItem;  // an item that the promotion takes besides the heroes; can be empty
    ItemInfo ItemNeed;               // can be given in place of one hero
    int32_t NameId = 0, Storytext = 0;
    std::string Image;
};

// A refinement: what the hero gains. One of the values from `Attack` on is set; `T_HeroInfo` (Heroes.h)
// explains them.
struct SoulArmsRefineAttrbute {
    uint8_t ID = 0, Quality = 0;  // `Quality` decides its battle power
    uint16_t Attack = 0, HP = 0, Tenacity = 0, Hit_DMG = 0, Dodge = 0, Roquet = 0, Crit = 0;
    std::string Image;
};

// A level of a skill that a promoted soul arm can have.
struct SoulArmsSkillInfo {
    uint16_t Id = 0;  // of this level of the skill
    uint8_t Lvl = 0;
    uint8_t MaxLvl = 0;  // the highest level of the skill
    int32_t Type = 0;    // the skill: the same for all its levels
    int32_t NameId = 0, TextId = 0;
    // What it does in battle: rows of the skill table.
    std::vector<uint16_t> SkillID;
    std::string Image;
};

// Rules for soul arms points, and prices.
struct SoulArmsRules {
    // `MAX`: points that a player can hold. `Explimit`: points that he can get from battles in a day.
    // `Default` isn't used.
    int32_t Default = 0, MAX = 0, Explimit = 0;
    // Where points come from: `Exp` for a victory, 1 for each `Book` experience in a book, `Daygive` for
    // each day.
    int16_t Exp = 0, Book = 0, Daygive = 0;
    uint16_t FeatsRefresh = 0, CashRefresh = 0;  // prices of refining: thanks, or credits
    uint16_t Cash = 0, GiveType = 0, Num = 0;    // `Cash`: credits to draw a skill; the others aren't used
};
