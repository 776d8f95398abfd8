// One hero or pet: his data from the server, and all values that follow from them. Screens, line-ups and
// battles read his values here.
#pragma once

#include <array>
#include <vector>

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Logic/Object/Creature.h"
#include "Classes/Net/SoulArmsRecords.h"

struct T_EquipmentLvlInfo;
struct T_HeroInfo;

// Values for `GetAttr`. `T_HeroInfo` explains them.
enum Hero_Attr {
    AttrAttack = 0,
    AttrMaxHP = 1,
    AttrAttackSpeed = 2,
    AttrMoveSpeed = 3,
    // The values from here to `AttrCritical`, and those from `AttrTenacityAdd` on, have the order of
    // `HeroBonus`.
    AttrTenacity = 4,
    AttrHitDamage,
    AttrDodge,
    AttrRoquet,
    AttrCritical,
    // From here to `AttrCriticalAdd`: bonuses. `AttrAttack` and `AttrMaxHP` don't contain theirs, but the
    // values from `AttrTenacity` on do.
    AttrAttackAdd = 9,
    AttrHpAdd = 10,
    AttrTenacityAdd = 11,
    AttrHitDamageAdd,
    AttrDodgeAdd,
    AttrRoquetAdd,
    AttrCriticalAdd,
    // Each of these is the first bonus from one source. The source's other bonuses follow in the order of
    // `HeroBonus`.
    AttrFate = 16,                             // from his fate, with `BonusSkillLevel`
    AttrSkin = AttrFate + HeroBonusCount + 1,  // from his skins
    AttrPeak = AttrSkin + HeroBonusCount,      // from his peak level
    AttrEnd = AttrPeak + HeroBonusCount,
};

// A hero's inscriptions: lines of verses, or a rune, which replaces all four lines.
enum HeroPosys { NothingWritten = 0, LinesWritten = 1, RuneWritten = 2 };

class Hero : public Creature {
public:
    Hero();

    // Sets the hero's kind. A promotion or awakening gives him another kind.
    void SetBaseID(uint16_t id) override;
    const T_HeroInfo* GetHeroInfo() const { return m_row; }
    bool fights() const;  // false for heroes who can't take part in battles
    // Copies the hero's values for a battle or a line-up. Left out are, among others, his second talent, his
    // pet, and his posts in the town.
    Hero* Clone() const;

    // --- Growth. `SetExp` and `SetSkillExp` also set the level
    void SetExp(int32_t exp);
    int32_t GetExp() const { return m_exp; }
    void SetLvl(uint32_t level) { m_level = level; }
    uint32_t GetLvl() const { return m_level; }
    void SetSkillExp(uint32_t exp);
    uint32_t GetSkillExp() const { return m_skillExp; }
    void SetSkillLvl(int32_t level);
    int32_t GetSkillLvl() const { return m_skillLevel; }
    // With the levels from his fate.
    int32_t GetSkillLvlAll() const { return m_skillLevel + int32_t(m_fate[BonusSkillLevel]); }
    uint16_t GetSkillId() const { return m_skill; }  // 0: none
    void SetTalentID(uint16_t id) { m_talent = id; }
    uint16_t GetTalentID() const { return m_talent; }
    uint16_t GetTalentSkillId() const;
    uint16_t GetTalentSkillId2() const;
    int32_t GetTalentBattlePower() const;
    // Whether his kind and level allow the next step. What it costs isn't checked.
    bool IsCanAwake() const;
    bool IsCanPromotionOnly() const;
    bool IsCanPromotion() const { return IsCanAwake() || IsCanPromotionOnly(); }
    bool IsCanPeakLevel() const;

    // --- Values
    int32_t GetAttack() const;
    int32_t GetMaxHP() const;
    int32_t GetDefend() const;        // part of the damage that he doesn't suffer, in 1/10000
    int32_t GetAttackAdd() const;     // bonuses, which `GetAttack` doesn't contain
    int32_t GetHpAdd() const;         // bonuses, which `GetMaxHP` doesn't contain
    int32_t GetAttr(int kind) const;  // `kind`: a `Hero_Attr`
    // The battle power that screens show for the hero.
    int32_t GetPower() const;

    // --- Line-ups: one byte for team and position, 0 for none. Teams count from 1, positions from 0
    static constexpr int TeamPlaces = 20;
    uint8_t lineup = 0;
    int GetHeroTeamId() const { return lineup ? (lineup - 1) / TeamPlaces + 1 : 0; }
    int GetHeroTeamPosId() const { return lineup ? (lineup - 1) % TeamPlaces : 0; }
    // Team 1: gives the hero this position. Team 0: removes him from his team. Other teams are ignored.
    void SetHeroTeamId(int team, int position);

    // --- Inscriptions. Slots count from 0; a rune is in slot 0
    void SetPosyInfo(uint8_t level, uint16_t a, uint16_t b, uint16_t c, uint16_t d);
    uint8_t GetPosyLvl() const { return m_posyLevel; }  // his versecraft
    void InlayPosyId(uint8_t slot, uint16_t id);
    void UnInlayPosyId(uint8_t slot);
    uint16_t GetPosyIdByIndex(uint8_t slot) const { return slot < m_posys.size() ? m_posys[slot] : 0; }
    const std::array<uint16_t, 4>& GetPosys() const { return m_posys; }
    HeroPosys HasPosys() const;
    bool HasPosysById(int id) const;  // whether he has this line or rune
    // The line that sets the skill of the hero's verse: the one with the lowest level. Null without such a
    // skill.
    const T_EquipmentLvlInfo* GetEquipmentLvlInfoAdd() const;
    // The hero's rune if he has one, else the line that `GetEquipmentLvlInfoAdd` returns.
    const T_EquipmentLvlInfo* inscription() const;

    // --- Soul arms (heirlooms). The player owns the record
    void SetSoulArms(const SoulArmsInfoNode* arms);  // null: removes them
    // For battles: their messages describe soul arms in a record of another type.
    void SetSoulArmsInEctype(const EctypeSoulArms& arms);
    void SetSoulArmsInCampDungeon(uint16_t skill);  // sets only the skill of his soul arms, without bonuses
    const SoulArmsInfoNode* GetSoulArms() const { return m_soulArms; }
    uint16_t GetSoulArmsId() const { return m_soulArmsSkill; }  // id of the soul arms' skill
    bool IsEquipSoulArms() const;

    // --- Other bonuses. Set the hero's kind first: the bonuses from fate and guardian depend on it
    using Bonuses = uint32_t[HeroBonusCount];  // by `HeroBonus`
    using BonusesAndOneMore = uint32_t[HeroBonusCount + 1];

    void SetFateLvl(uint8_t level);
    uint8_t GetFateLvl() const { return m_fateLevel; }
    // Set the bonuses from the hero's skins: from the skins' levels, or as a message contains them.
    void SetHeroSkinLvlInfo(const std::vector<HeroSkinLvlInfo>& levels);
    const std::vector<HeroSkinLvlInfo>& GetHeroSkinLvlInfo() const { return m_skinLevels; }
    void SetHeroSkinAttrAdd(const Bonuses& bonuses);
    void SetProtectorLv(uint8_t level);  // the level of his race's guardian
    uint8_t GetProtectorLv() const { return m_protectorLevel; }
    void SetTopLevel(uint16_t level);  // his peak level
    uint16_t GetTopLevel() const { return m_peakLevel; }
    const Bonuses& soulArmsBonuses() const { return m_soulArmsBonus; }
    const BonusesAndOneMore& fateBonuses() const { return m_fate; }  // the last value is `BonusSkillLevel`
    const Bonuses& skinBonuses() const { return m_skin; }
    // The last value is what `GetHeroProtectorAttrValue` adds to the attributes.
    const BonusesAndOneMore& protectorBonuses() const { return m_protector; }
    const Bonuses& peakBonuses() const { return m_peak; }

    // --- Values that other features set and use
    float reviveTime = 0;  // seconds until a fallen hero can be used again; 0: alive
    // Ids of the buildings where he has a post or which he strengthens; 0: none.
    int32_t site = 0, tower = 0, totem = 0;
    uint16_t talent2 = 0;  // row of his second talent; 0: none
    bool pet = false;      // this is a pet, and not a hero
    bool locked = false;   // the player has locked him, so that he can't be used up
    bool fallenInLeague = false;
    uint8_t hallow = 0;         // equipment id of his relic; 0: none
    Hero* companion = nullptr;  // his pet
    uint32_t peakExp = 0;
    int32_t guildStar = 0;  // for heroes of the guild: points that members have given for his next star

private:
    // The sum of the bonuses from fate, soul arms, skin, guardian and peak level. `kind`: a `HeroBonus`.
    int32_t bonus(int kind) const;
    // A value of the hero without his bonuses. `kind`: from `BonusTenacity` to `BonusCritical`.
    int32_t rowValue(int kind) const;
    // A value at the hero's level, which begins with `base`, and increases by `grow` with each level.
    int32_t grown(int32_t T_HeroInfo::*base, int32_t T_HeroInfo::*grow) const;

    const T_HeroInfo* m_row = nullptr;
    int32_t m_exp = 0;
    uint32_t m_skillExp = 0;
    int32_t m_skillLevel = 1;
    uint32_t m_level = 0;
    uint16_t m_skill = 0, m_talent = 0;
    uint8_t m_posyLevel = 0;
    std::array<uint16_t, 4> m_posys{};
    const SoulArmsInfoNode* m_soulArms = nullptr;
    uint16_t m_soulArmsSkill = 0;
    uint8_t m_fateLevel = 0, m_protectorLevel = 0;
    uint16_t m_peakLevel = 0;
    std::vector<HeroSkinLvlInfo> m_skinLevels;
    Bonuses m_soulArmsBonus = {}, m_skin = {}, m_peak = {};
    BonusesAndOneMore m_fate = {}, m_protector = {};
};
