#include "Classes/Battle/HeroRecords.h"

// The values that heroes and pets have in common.
static QZ_Hero_Data ownValues(const Hero& hero, int64_t owner, uint16_t site) {
    QZ_Hero_Data data;
    data.ownerId = owner;
    data.siteId = site;
    data.staticId = hero.GetBaseID();
    data.heroId = uint16_t(hero.GetID());
    data.level = uint8_t(hero.GetLvl());
    data.skillLevel = uint8_t(hero.GetSkillLvl());
    data.talentSkillId = hero.GetTalentSkillId();
    data.talentId = hero.GetTalentID();
    data.SetPosyInfo(hero.GetPosyLvl(), hero.GetPosys());
    data.hallowId = hero.hallow;
    return data;
}

QZ_Hero_Data heroData(const Hero& hero, int64_t owner, uint16_t site) {
    QZ_Hero_Data data = ownValues(hero, owner, site);
    data.SetSoulArmsInfo(hero.GetSoulArmsId(), hero.soulArmsBonuses());
    data.AddHeroFateInfo(hero.fateBonuses());
    data.AddHeroSkinInfo(hero.skinBonuses());
    data.AddProtectorInfo(hero.protectorBonuses());
    data.AddHeroTopLvInfo(hero.peakBonuses());
    return data;
}

QZ_Hero_Data petData(const Hero& pet, int64_t owner, uint16_t heroUnit) {
    return ownValues(pet, owner, heroUnit);
}

HeroSpec summoned(const QZ_Hero_Data& data) {
    return {.kind = data.staticId,
            .id = data.heroId,
            .level = data.level,
            .skillLevel = data.skillLevel,
            .talent = data.talentId};
}

QZ_Hero_Data ProtectorData::record(int64_t owner) const {
    constexpr uint16_t guardian = 13200;  // one row for the guardians of all races
    QZ_Hero_Data data;
    data.ownerId = owner;
    data.staticId = guardian;
    data.level = uint8_t(level);
    data.skillLevel = uint8_t(skillLevel);
    data.talentSkillId = talentSkillId;
    return data;
}
