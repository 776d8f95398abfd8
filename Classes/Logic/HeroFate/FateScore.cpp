#include "Classes/Logic/HeroFate/FateScore.h"

#include <algorithm>
#include <array>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/Hero.h"

namespace {

struct Points {
    uint32_t value = 0;
    std::vector<uint8_t> percent;  // by the sum of a hero's quality and his awakening
};

// What the file says about a source of points.
struct FateSource {
    std::map<int32_t, Points> points;         // by level
    int32_t mostForPurple = 0, mostElse = 0;  // the highest points: for purple heroes, and for others
};
using FateCalculation = std::array<FateSource, FateTypes>;

void load(const Row& root, FateCalculation& table) {
    struct Names {
        const char* element;
        std::string most;  // attributes of the root: "Lv1" for purple heroes, "Lv2" for others; empty: none
    };
    const Names names[] = {{"BaseFate", ""},      {"HeroLv", "Lv"},       {"SkillLv", "SLv"},
                           {"TalentLv", "TLv"},   {"InscripLv", "JLv"},   {"SoularmsLv", "HLv"},
                           {"SoulRefLv", "HZLv"}, {"SoulSkillLv", "HSLv"}};
    static_assert(std::size(names) == FateTypes, "one for each `HFCalcType`, in that order");
    for (size_t type = 0; type < FateTypes; ++type) {
        const Names& name = names[type];
        FateSource& source = table[type];
        if (!name.most.empty()) {
            source.mostForPurple = root.i32((name.most + "1").c_str());
            source.mostElse = root.i32((name.most + "2").c_str());
        }
        for (Row row = root.child(name.element); row; row = row.next(name.element)) {
            Points& points = source.points[row.i32("Lv")];
            points = {.value = row.u32("FateValue")};
            for (int32_t percent : numbers(row.text("QualityFactor")))
                points.percent.push_back(uint8_t(percent));
        }
    }
}

OwnTable<FateCalculation> table("qz_data/FateCalculate.xml", load);
const FateCalculation& calculation() { return *table; }

int32_t pointsFor(const T_HeroInfo& kind, HFCalcType type, int32_t level) {
    const auto& levels = calculation()[type].points;
    const auto found = levels.find(level);
    if (found == levels.end()) return 0;
    const auto grade = size_t(kind.Quality + uint8_t(kind.Awake));
    const Points& points = found->second;
    const float percent = grade < points.percent.size() ? points.percent[grade] : 0;
    return int32_t(float(points.value) * (percent / 100));
}

// The points for the better of the hero's two talents.
int32_t talentPoints(const T_HeroInfo& kind, const std::array<uint16_t, 2>& talents) {
    int32_t best = 0;
    for (const uint16_t talent : talents)
        if (const T_SkillInfo* skill = skillOfTalent(talent))
            best = std::max(best, pointsFor(kind, FateOfTalent, skill->Lvl));
    return best;
}

int32_t heirloomPoints(const T_HeroInfo& kind, HFCalcType source, const SoulArmsInfoNode& arms) {
    if (source == FateOfSoulArms) return pointsFor(kind, source, arms.level);
    const SoulArmsSkillInfo* skill = soulArmsTables().GetSoulArmsSkillInfo(arms.skill);
    if (!skill) return 0;
    if (source == FateOfSoulArmsSkill) return pointsFor(kind, source, skill->Lvl);
    uint8_t refined = 0;  // the sum of the grades of all refinements
    for (size_t i = 0; i < std::min<size_t>(arms.refineCount, std::size(arms.refines)); ++i)
        if (const auto* row = soulArmsTables().GetSoulArmsRefrineAttributeByID(arms.refines[i]))
            refined = uint8_t(refined + row->Quality);
    return pointsFor(kind, source, refined);
}

FateMerits meritsOf(const Hero& hero) {
    return {.level = int32_t(hero.GetLvl()),
            .skillLevel = hero.GetSkillLvl(),
            .verses = hero.GetPosyLvl(),
            .talents = {hero.GetTalentID(), hero.talent2},
            .heirloom = hero.GetSoulArms()};
}

}  // namespace

int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits, HFCalcType source) {
    switch (source) {
        case FateOfLevel:
            return std::max(pointsFor(kind, source, merits.level), pointsFor(kind, FateOfBase, 1));
        case FateOfSkill: return pointsFor(kind, source, merits.skillLevel);
        case FateOfTalent: return talentPoints(kind, merits.talents);
        case FateOfVerse: return pointsFor(kind, source, merits.verses);
        case FateOfSoulArms:
        case FateOfRefining:
        case FateOfSoulArmsSkill: {
            const bool wearsOne = merits.heirloom && merits.heirloom->id;
            return wearsOne ? heirloomPoints(kind, source, *merits.heirloom) : 0;
        }
        case FateOfBase:  // counts within `FateOfLevel`
        case FateTypes: break;
    }
    return 0;
}

int32_t fatePoints(const T_HeroInfo& kind, const FateMerits& merits) {
    int32_t points = 0;
    for (int source = FateOfLevel; source < FateTypes; ++source)
        points += fatePoints(kind, merits, HFCalcType(source));
    return points;
}

int32_t Player_HeroFate::CalcHeroFateByType(const Hero* hero, HFCalcType type) {
    return hero && hero->GetHeroInfo() ? fatePoints(*hero->GetHeroInfo(), meritsOf(*hero), type) : 0;
}

int32_t Player_HeroFate::CalcHeroFate(const Hero* hero) {
    return hero && hero->GetHeroInfo() ? fatePoints(*hero->GetHeroInfo(), meritsOf(*hero)) : 0;
}

int32_t Player_HeroFate::GetHeroAttrMaxFate(const Hero* hero, HFCalcType type) {
    if (!hero || !hero->GetHeroInfo() || type <= FateOfBase || type >= FateTypes) return 0;
    const FateSource& source = calculation()[type];
    return hero->GetHeroInfo()->Quality >= QualityPurple ? source.mostForPurple : source.mostElse;
}

int32_t Player_HeroFate::GetHeroAttrTotleMaxFate(const Hero* hero) {
    int32_t most = 0;
    for (int type = FateOfLevel; type < FateTypes; ++type) most += GetHeroAttrMaxFate(hero, HFCalcType(type));
    return most;
}
