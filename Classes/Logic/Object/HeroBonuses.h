// What his soul arms and his fate add to a hero, by the tables.
#pragma once

#include "Classes/Net/SoulArmsRecords.h"

void soulArmsBonus(const SoulArmsInfoNode& arms, uint32_t (&sums)[7]);
void soulArmsBonus(const EctypeSoulArms& arms, uint32_t (&sums)[7]);
// By a T_HeroFateLvInfo's types, from 1. False for a family without a fate.
bool heroFateBonus(uint16_t mark, uint8_t level, uint32_t (&sums)[8]);
