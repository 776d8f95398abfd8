// The points that heroes earn for the fates of their families: for levels, skills, talents, versecraft
// and heirlooms. The better a hero's quality, the more each level counts. Game and server use this code.
#pragma once

#include <array>
#include <cstdint>

struct SoulArmsInfoNode;
struct T_HeroInfo;

// Sources of points.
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
int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits);  // the sum of all sources
