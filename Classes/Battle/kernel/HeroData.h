// A hero, pet or guardian as he is sent into a battle: who he is, what he wears, and what his owner has
// earned for him outside of the battle. Modes fill this in when they add heroes.
#pragma once

#include <array>
#include <cstdint>
#include <iterator>

#include "Classes/Data/HeroGrowth.h"

// What a hero's bonuses add to his values in the battle.
struct HeroBonuses {
    // `CBaseObject` explains in which units the last five values are measured.
    int32_t hp = 0, attack = 0, tenacity = 0, hitDamage = 0, dodge = 0, roquet = 0, crit = 0;

    void add(const uint32_t* values) {  // `values` are in the order of `HeroBonus`
        int32_t* const sums[] = {&hp, &attack, &tenacity, &hitDamage, &dodge, &roquet, &crit};
        static_assert(std::size(sums) == HeroBonusCount);
        for (int i = 0; i < HeroBonusCount; ++i) *sums[i] = int32_t(uint32_t(*sums[i]) + values[i]);
    }
};

struct QZ_Hero_Data {
    int64_t ownerId = 0;    // his owner, by whom his guardian is found
    uint16_t siteId = 0;    // the building he lives in; for a pet its hero's primary id in the battle
    uint16_t staticId = 0;  // his kind: the row of the hero table
    uint16_t heroId = 0;    // his `objectId`, or `SummonedId`
    uint16_t talentSkillId = 0, talentId = 0;  // his talent's skill, and the talent's row
    uint16_t hallowId = 0;                     // his relic, a `HallowEquipment::Id`; only the low byte counts
    uint8_t level = 0, skillLevel = 0;
    uint8_t inscriptionLevel = 0;
    std::array<uint16_t, 4> inscriptions{};
    uint16_t soulArmsId = 0;  // row of the heirloom's skill
    HeroBonuses bonuses;
    // `raceBonus` times 256 plus `raceResist`: see `CBaseObject`.
    int32_t repress = 0;

    // The `heroId` of all summoned heroes, who can't be found by it.
    static constexpr uint16_t SummonedId = 65535;

    // Lists of bonuses by `HeroBonus`. `Eight` has one more value, which means something else in each list.
    using Seven = uint32_t[HeroBonusCount];
    using Eight = uint32_t[HeroBonusCount + 1];

    // `items`: the hero's inscriptions, or his rune.
    void SetPosyInfo(uint8_t lvl, const std::array<uint16_t, 4>& items) {
        inscriptionLevel = lvl;
        inscriptions = items;
    }
    // Call this before the functions that add bonuses, since it deletes earlier bonuses.
    void SetSoulArmsInfo(uint16_t id, const Seven& values) {
        soulArmsId = id;
        bonuses = {};
        bonuses.add(values);
    }
    void AddHeroFateInfo(const Eight& values) {
        bonuses.add(values);
        skillLevel = uint8_t(skillLevel + values[BonusSkillLevel]);
    }
    void AddProtectorInfo(const Eight& values) {
        constexpr int ofRepress = HeroBonusCount;
        bonuses.add(values);
        repress = int32_t(values[ofRepress]);
    }
    void AddHeroSkinInfo(const Seven& values) { bonuses.add(values); }
    void AddHeroTopLvInfo(const Seven& values) { bonuses.add(values); }
};
