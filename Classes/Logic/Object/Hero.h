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

// Values for GetAttr. The bonuses of each source are in the order of HeroBonus.
enum Hero_Attr {
    AttrAttack = 0,
    AttrMaxHP = 1,
    AttrAttackSpeed = 2,
    AttrMoveSpeed = 3,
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
    AttrFate = 16,  // the first of the eight bonuses from his fate
    AttrSkin = 24,  // the first of the seven bonuses from his skins
    AttrPeak = 31,  // the first of the seven bonuses from his peak level
    AttrEnd = 38,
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
    // Copies the hero's values for a battle or a line-up. Left out are, among others, his second talent and
    // his posts in the town.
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
    bool IsCanAwake() const;
    bool IsCanPromotionOnly() const;
    bool IsCanPromotion() const { return IsCanAwake() || IsCanPromotionOnly(); }
    bool IsCanPeakLevel() const;

    // --- Values
    int32_t GetAttack() const;
    int32_t GetMaxHP() const;
    int32_t GetDefend() const;        // damage reduction
    int32_t GetAttackAdd() const;     // bonuses, which `GetAttack` doesn't contain
    int32_t GetHpAdd() const;         // bonuses, which `GetMaxHP` doesn't contain
    int32_t GetAttr(int kind) const;  // Hero_Attr
    // The battle power that screens show for the hero.
    int32_t GetPower() const;

    // --- Line-ups: one byte for team and position, 0 for none. Teams count from 1, positions from 0
    static constexpr int TeamPlaces = 20;
    uint8_t lineup = 0;
    int GetHeroTeamId() const { return lineup ? (lineup - 1) / TeamPlaces + 1 : 0; }
    int GetHeroTeamPosId() const { return lineup ? (lineup - 1) % TeamPlaces : 0; }
    void SetHeroTeamId(int team, int position);

    // --- Inscriptions
    void SetPosyInfo(uint8_t level, uint16_t a, uint16_t b, uint16_t c, uint16_t d);
    uint8_t GetPosyLvl() const { return m_posyLevel; }
    void InlayPosyId(uint8_t slot, uint16_t id);
    void UnInlayPosyId(uint8_t slot);
    uint16_t GetPosyIdByIndex(uint8_t slot) const { return slot < m_posys.size() ? m_posys[slot] : 0; }
    const std::array<uint16_t, 4>& GetPosys() const { return m_posys; }
    HeroPosys HasPosys() const;
    bool HasPosysById(int id) const;
    // The line that sets the skill of the hero's verse: the one with the lowest level. Null without such a
    // skill.
    const T_EquipmentLvlInfo* GetEquipmentLvlInfoAdd() const;
    // The hero's rune if he has one, else the line that `GetEquipmentLvlInfoAdd` returns.
    const T_EquipmentLvlInfo* inscription() const;

    // --- Soul arms (heirlooms). The player owns the record
    void SetSoulArms(const SoulArmsInfoNode* arms);  // null: removes them
    void SetSoulArmsInEctype(const EctypeSoulArms& arms);
    void SetSoulArmsInCampDungeon(uint16_t skill);  // sets only the skill of his soul arms, without bonuses
    const SoulArmsInfoNode* GetSoulArms() const { return m_soulArms; }
    uint16_t GetSoulArmsId() const { return m_soulArmsSkill; }  // id of the soul arms' skill
    bool IsEquipSoulArms() const;

    // --- Other bonuses
    void SetFateLvl(uint8_t level);
    uint8_t GetFateLvl() const { return m_fateLevel; }
    void SetHeroSkinLvlInfo(const std::vector<HeroSkinLvlInfo>& levels);
    const std::vector<HeroSkinLvlInfo>& GetHeroSkinLvlInfo() const { return m_skinLevels; }
    void SetHeroSkinAttrAdd(const uint32_t (&bonuses)[7]);
    void SetProtectorLv(uint8_t level);
    uint8_t GetProtectorLv() const { return m_protectorLevel; }
    void SetTopLevel(uint16_t level);
    uint16_t GetTopLevel() const { return m_peakLevel; }
    const uint32_t (&soulArmsBonuses() const)[7] { return m_soulArmsBonus; }
    const uint32_t (&fateBonuses() const)[8] { return m_fate; }
    const uint32_t (&skinBonuses() const)[7] { return m_skin; }
    const uint32_t (&protectorBonuses() const)[8] { return m_protector; }
    const uint32_t (&peakBonuses() const)[7] { return m_peak; }

    // --- Values that other features set and use
    float reviveTime = 0;  // seconds until a fallen hero can be used again; 0: alive
    // Ids of the buildings where he has a post or which he strengthens; 0: none.
    int32_t site = 0, tower = 0, totem = 0;
    uint16_t talent2 = 0;  // row of his second talent; 0: none
    bool pet = false;
    bool locked = false;  // the player has locked him, so that he can't be used up
    bool fallenInLeague = false;
    uint8_t hallow = 0;         // equipment id of his relic; 0: none
    Hero* companion = nullptr;  // his pet
    uint32_t peakExp = 0;
    int32_t guildStar = 0;  // for heroes of the guild: points that members have given for his next star

private:
    // The sum of the bonuses from fate, soul arms, skin, guardian and peak level.
    int32_t bonus(int place) const;
    int32_t rowValue(int place) const;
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
    uint32_t m_soulArmsBonus[7] = {}, m_skin[7] = {}, m_peak[7] = {};
    uint32_t m_fate[8] = {}, m_protector[8] = {};
};
