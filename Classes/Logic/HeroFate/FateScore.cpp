// What heroes have made of themselves, in points for their fates: each level of theirs counts, the more the
// better their quality.
#include <algorithm>
#include <array>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/Hero.h"

namespace {

struct Points {
    uint32_t value = 0;
    std::vector<uint8_t> percent;  // by quality and awakening together
};

struct FateCalculation {
    std::array<std::map<int32_t, Points>, FateTypes> points;  // by level
    std::array<std::array<int32_t, FateTypes>, 2> maxima{};   // of purple heroes, and of the others
};

FateCalculation load() {
    FateCalculation table;
    auto document = Tinyxml_loader::LoadTiXmlCodument("qz_data/FateCalculate.xml");
    const Row root(document);
    constexpr const char* maxima[] = {nullptr, "Lv", "SLv", "TLv", "JLv", "HLv", "HZLv", "HSLv"};
    constexpr const char* elements[] = {"BaseFate",  "HeroLv",     "SkillLv",   "TalentLv",
                                        "InscripLv", "SoularmsLv", "SoulRefLv", "SoulSkillLv"};
    for (size_t type = 0; type < FateTypes; ++type) {
        for (size_t set = 0; maxima[type] && set < 2; ++set)
            table.maxima[set][type] = root.i32((maxima[type] + std::to_string(set + 1)).c_str());
        for (Row row = root.child(elements[type]); row; row = row.next(elements[type])) {
            Points& points = table.points[type][row.i32("Lv")];
            points = {row.u32("FateValue"), {}};
            for (int32_t percent : numbers(row.text("QualityFactor")))
                points.percent.push_back(uint8_t(percent));
        }
    }
    return table;
}

// Read when somebody first asks; a file that wasn't there is looked for again.
const FateCalculation& calculation() {
    static FateCalculation table;
    if (table.points[FateOfBase].empty()) table = load();
    return table;
}

int32_t pointsFor(const T_HeroInfo& kind, HFCalcType type, int32_t level) {
    const auto& levels = calculation().points[type];
    const auto found = levels.find(level);
    if (found == levels.end()) return 0;
    const auto grade = size_t(uint8_t(kind.Awake) + kind.Quality);
    const Points& points = found->second;
    const float percent = grade < points.percent.size() ? points.percent[grade] : 0;
    return int32_t(uint32_t(float(points.value) * (percent / 100)));
}

int32_t talentPoints(const T_HeroInfo& kind, uint16_t skill) {
    const T_SkillInfo* row = skillTables().GetSkillInfo(skill);
    return row ? pointsFor(kind, FateOfTalent, row->Lvl) : 0;
}

const auto& maximaFor(const Hero& hero) { return calculation().maxima[hero.GetHeroInfo()->Quality < 2]; }

}  // namespace

int32_t Player_HeroFate::CalcHeroFateByType(const Hero* hero, HFCalcType type) {
    if (!hero || !hero->GetHeroInfo()) return 0;
    const T_HeroInfo& kind = *hero->GetHeroInfo();
    const SoulArmsInfoNode* arms = hero->GetSoulArms();
    if (type >= FateOfSoulArms && (!arms || !arms->id)) return 0;
    switch (type) {
        case FateOfLevel:
            return std::max(pointsFor(kind, type, int32_t(hero->GetLvl())), pointsFor(kind, FateOfBase, 1));
        case FateOfSkill: return pointsFor(kind, type, hero->GetSkillLvl());
        case FateOfTalent:
            return std::max(talentPoints(kind, hero->GetTalentSkillId()),
                            talentPoints(kind, hero->GetTalentSkillId2()));
        case FateOfVerse: return pointsFor(kind, type, hero->GetPosyLvl());
        case FateOfSoulArms: return pointsFor(kind, type, arms->level);
        default: break;
    }
    const SoulArmsSkillInfo* skill = soulArmsTables().GetSoulArmsSkillInfo(arms->skill);
    if (!skill) return 0;
    if (type == FateOfSoulArmsSkill) return pointsFor(kind, type, skill->Lvl);
    if (type != FateOfRefining) return 0;
    uint8_t refined = 0;
    for (size_t i = 0; i < std::min<size_t>(arms->refineCount, std::size(arms->refines)); ++i)
        if (const auto* row = soulArmsTables().GetSoulArmsRefrineAttributeByID(arms->refines[i]))
            refined = uint8_t(refined + row->Quality);
    return pointsFor(kind, type, refined);
}

int32_t Player_HeroFate::CalcHeroFate(const Hero* hero) {
    int32_t points = 0;
    for (int type = FateOfLevel; type < FateTypes; ++type)
        points += CalcHeroFateByType(hero, HFCalcType(type));
    return points;
}

int32_t Player_HeroFate::GetHeroAttrMaxFate(const Hero* hero, HFCalcType type) {
    return hero && hero->GetHeroInfo() && type > FateOfBase && type < FateTypes ? maximaFor(*hero)[type] : 0;
}

int32_t Player_HeroFate::GetHeroAttrTotleMaxFate(const Hero* hero) {
    int32_t most = 0;
    for (int type = FateOfLevel; type < FateTypes; ++type) most += GetHeroAttrMaxFate(hero, HFCalcType(type));
    return most;
}
