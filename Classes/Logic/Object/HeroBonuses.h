// Bonuses for a hero from his soul arms and his fate, as the tables have them, in the order of HeroBonus.
#pragma once

#include "Classes/Net/SoulArmsRecords.h"

void soulArmsBonus(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]);
void soulArmsBonus(const EctypeSoulArms& arms, uint32_t (&sums)[7]);
// `sums` is in the order of T_HeroFateLvInfo's types. False for a family without a fate, unless `level` is 0.
bool heroFateBonus(uint16_t mark, uint8_t level, uint32_t (&sums)[8]);
