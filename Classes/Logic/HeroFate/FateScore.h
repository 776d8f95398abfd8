// The points that heroes earn for the fates of their families: for levels, skills, talents, versecraft
// and heirlooms. The better a hero's quality, the more each level counts. Game and server use this code.
#pragma once

#include <array>
#include <cstdint>

struct SoulArmsInfoNode;
struct T_HeroInfo;

// Sources of points.
enum HFCalcType {
    FateOfBase = 0,  // the least that a hero gets for his level; included in `FateOfLevel`
    FateOfLevel = 1,
    FateOfSkill = 2,
    FateOfTalent = 3,
    FateOfVerse = 4,
    FateOfSoulArms = 5,
    FateOfRefining = 6,
    FateOfSoulArmsSkill = 7,
    FateTypes
};

// What a hero gets points for. Game and server each fill it: `meritsOf` in FateScore.cpp, and `record` in
// server/HeroFate.cpp. A value that one of them leaves out is 0 there, and the compiler doesn't notice.
struct FateMerits {
    int32_t level, skillLevel;
    int32_t verses;                    // the level of versecraft
    std::array<uint16_t, 2> talents;   // ids; 0: none
    const SoulArmsInfoNode* heirloom;  // null: none
};

int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits, HFCalcType source);
int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits);  // the sum of all sources
