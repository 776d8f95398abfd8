#include "Classes/Logic/Object/HeroBonuses.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Net/Message.h"

template <class SoulArms>
static void addUp(const SoulArms& arms, uint32_t (&sums)[7]) {
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (const SoulArmsLVInfo* level = soulArmsTables().GetSoulArmsLVInfo(arms.level)) {
        sums[BonusHP] = level->Hp;
        sums[BonusAttack] = level->Attack;
    }
    for (uint16_t id : Message::entries(arms.refines, arms.refineCount)) {
        const SoulArmsRefineAttrbute* refine = soulArmsTables().GetSoulArmsRefrineAttributeByID(id);
        if (!refine) continue;
        const uint16_t values[] = {refine->HP,    refine->Attack, refine->Tenacity, refine->Hit_DMG,
                                   refine->Dodge, refine->Roquet, refine->Crit};
        for (size_t i = 0; i < std::size(sums); ++i) sums[i] += values[i];
    }
}

void soulArmsBonus(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]) { addUp(arms, sums); }
void soulArmsBonus(const EctypeSoulArms& arms, uint32_t (&sums)[7]) { addUp(arms, sums); }

bool heroFateBonus(uint16_t mark, uint8_t level, uint32_t (&sums)[8]) {
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (level == 0) return true;
    const auto* levels = mark ? heroFateTables().GetHeroFateLvVec(mark) : nullptr;
    if (!levels) return false;
    for (const T_HeroFateLvInfo& row : *levels)
        if (row.Lv <= level && row.Type >= 1 && row.Type <= std::size(sums))
            sums[row.Type - 1] += uint32_t(row.Data);
    return true;
}
