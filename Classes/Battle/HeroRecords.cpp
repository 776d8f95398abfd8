#include "Classes/Battle/HeroRecords.h"

QZ_Hero_Data heroData(const Hero& hero, int64_t owner, uint16_t site) {
    QZ_Hero_Data data = petData(hero, owner, site);
    data.SetSoulArmsInfo(hero.GetSoulArmsId(), hero.soulArmsBonuses());
    data.AddHeroFateInfo(hero.fateBonuses());
    data.AddHeroSkinInfo(hero.skinBonuses());
    data.AddProtectorInfo(hero.protectorBonuses());
    data.AddHeroTopLvInfo(hero.peakBonuses());
    return data;
}

QZ_Hero_Data petData(const Hero& pet, int64_t owner, uint16_t heroUnit) {
    QZ_Hero_Data data;
    data.ownerId = owner;
    data.siteId = heroUnit;
    data.staticId = pet.GetBaseID();
    data.heroId = uint16_t(pet.GetID());
    data.level = uint8_t(pet.GetLvl());
    data.skillLevel = uint8_t(pet.GetSkillLvl());
    data.talentSkillId = pet.GetTalentSkillId();
    data.talentId = pet.GetTalentID();
    data.SetPosyInfo(pet.GetPosyLvl(), pet.GetPosys());
    data.hallowId = pet.hallow;
    return data;
}

HeroSpec summoned(const QZ_Hero_Data& data) {
    return {.kind = data.staticId,
            .id = data.heroId,
            .level = data.level,
            .skillLevel = data.skillLevel,
            .talent = data.talentId};
}

QZ_Hero_Data ProtectorData::record(int64_t owner) const {
    constexpr uint16_t guardian = 13200;  // one row for those of all folks
    QZ_Hero_Data data;
    data.ownerId = owner;
    data.staticId = guardian;
    data.level = uint8_t(level);
    data.skillLevel = uint8_t(skillLevel);
    data.talentSkillId = talentSkillId;
    return data;
}
