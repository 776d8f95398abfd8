// Heroes as their owners hand them to battles.
#pragma once

#include "Classes/Battle/kernel/HeroData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"

// With all that he wears and has learned. `site` is the building he lives in, 0 for none.
QZ_Hero_Data heroData(const Hero& hero, int64_t owner, uint16_t site = 0);
// A pet, which stands beside the unit of its hero.
QZ_Hero_Data petData(const Hero& pet, int64_t owner, uint16_t heroUnit);

// And back: whom a skill calls.
HeroSpec summoned(const QZ_Hero_Data& data);

// The guardian that a line-up of heroes brings along.
struct ProtectorData {
    int folk = 0, level = 0;
    uint16_t skillLevel = 0, talentSkillId = 0;
    int32_t manaDivisor = 0;

    explicit operator bool() const { return folk != 0; }
    QZ_Hero_Data record(int64_t owner) const;
};
