#include "Classes/Logic/HeroFate/Player_HeroFate.h"

#include "Classes/Data/StaticDB.h"

Player_HeroFate* Player_HeroFate::Instance() {
    static Player_HeroFate fates;
    return &fates;
}

bool Player_HeroFate::GetHeroFateAttr(uint32_t (&sums)[8], uint16_t mark, uint8_t level) const {
    std::fill(std::begin(sums), std::end(sums), 0u);
    if (level == 0) return true;
    const auto* levels = mark ? StaticDB::Instance()->GetHeroFateLvVec(mark) : nullptr;
    if (!levels) return false;
    for (const T_HeroFateLvInfo& row : *levels)
        if (row.Lv <= level && row.Type >= 1 && row.Type <= std::size(sums))
            sums[row.Type - 1] += uint32_t(row.Data);
    return true;
}
