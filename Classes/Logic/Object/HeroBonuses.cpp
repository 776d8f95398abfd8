#include "Classes/Logic/Object/HeroBonuses.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Net/Message.h"

template <class SoulArms>
static void addUp(const SoulArms& arms, uint32_t (&sums)[HeroBonusCount]) {
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (const SoulArmsLVInfo* level = soulArmsTables().GetSoulArmsLVInfo(arms.level)) {
        sums[BonusHP] = level->Hp;
        sums[BonusAttack] = level->Attack;
    }
    for (uint16_t id : Message::entries(arms.refines, arms.refineCount)) {
        const SoulArmsRefineAttrbute* refine = soulArmsTables().GetSoulArmsRefrineAttributeByID(id);
        if (!refine) continue;
        sums[BonusHP] += refine->HP;
        sums[BonusAttack] += refine->Attack;
        sums[BonusTenacity] += refine->Tenacity;
        sums[BonusHitDamage] += refine->Hit_DMG;
        sums[BonusDodge] += refine->Dodge;
        sums[BonusRoquet] += refine->Roquet;
        sums[BonusCritical] += refine->Crit;
    }
}

void soulArmsBonus(const SoulArmsInfoNode& arms, uint32_t (&sums)[HeroBonusCount]) { addUp(arms, sums); }
void soulArmsBonus(const EctypeSoulArms& arms, uint32_t (&sums)[HeroBonusCount]) { addUp(arms, sums); }

bool heroFateBonus(uint16_t mark, uint8_t level, uint32_t (&sums)[BonusSkillLevel + 1]) {
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (level == 0) return true;
    const auto* levels = mark ? heroFateTables().GetHeroFateLvVec(mark) : nullptr;
    if (!levels) return false;
    // `Type` is a `HeroBonus` + 1.
    for (const T_HeroFateLvInfo& row : *levels)
        if (row.Lv <= level && row.Type >= 1 && row.Type <= std::size(sums))
            sums[row.Type - 1] += uint32_t(row.Data);
    return true;
}
