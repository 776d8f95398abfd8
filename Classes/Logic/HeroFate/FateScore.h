// What heroes have made of themselves, in points for the fates of their families: each level of theirs counts, the more
// the better their quality. The game shows it, and the servers reckon with it.
#pragma once

#include <array>
#include <cstdint>

struct SoulArmsInfoNode;
struct T_HeroInfo;

// Where the points come from.
enum HFCalcType {
    FateOfBase = 0,
    FateOfLevel = 1,
    FateOfSkill = 2,
    FateOfTalent = 3,
    FateOfVerse = 4,
    FateOfSoulArms = 5,
    FateOfRefining = 6,
    FateOfSoulArmsSkill = 7,
    FateTypes
};

struct FateMerits {
    int32_t level, skillLevel, verses;
    std::array<uint16_t, 2> talents;
    const SoulArmsInfoNode* heirloom;  // null: none
};

int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits, HFCalcType source);
int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits);  // of all sources
