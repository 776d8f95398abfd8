// Turns heroes into the data that battles take, and back.
#pragma once

#include "Classes/Battle/kernel/HeroData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"

// Turns a hero into a record, with all that he wears and has learned. `site`: the building he lives in; 0: he
// has none.
QZ_Hero_Data heroData(const Hero& hero, int64_t owner, uint16_t site = 0);
// Turns a pet into a record. It enters beside `heroUnit`, the unit of its hero.
QZ_Hero_Data petData(const Hero& pet, int64_t owner, uint16_t heroUnit);

constexpr int PetIds = 1000;  // some modes add this to a hero's id to get the id of his pet

// Turns the record of a summoned hero into a description from which a `Hero` can be made.
HeroSpec summoned(const QZ_Hero_Data& data);

// The guardian that a line-up of heroes brings along.
struct ProtectorData {
    int race = 0, level = 0;                     // race 0: there is no guardian
    uint16_t skillLevel = 0, talentSkillId = 0;  // the skill that the guardian casts
    int32_t manaDivisor = 0;                     // the higher, the slower it gains MP; 0: it gains none

    explicit operator bool() const { return race != 0; }
    QZ_Hero_Data record(int64_t owner) const;  // returns the guardian's record for the battle
};
