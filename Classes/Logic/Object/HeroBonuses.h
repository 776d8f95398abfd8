// Set `sums` to what a hero gains from his soul arms or his fate, by `HeroBonus`.
#pragma once

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Net/SoulArmsRecords.h"

void soulArmsBonus(const SoulArmsInfoNode& arms, uint32_t (&sums)[HeroBonusCount]);
void soulArmsBonus(const EctypeSoulArms& arms, uint32_t (&sums)[HeroBonusCount]);
// `mark`: the hero's family. Returns false for a family without a fate, unless `level` is 0.
bool heroFateBonus(uint16_t mark, uint8_t level, uint32_t (&sums)[BonusSkillLevel + 1]);
