#include "Classes/UI/Heroes/HeroBars.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "engine/base/FormatText.h"

namespace {

// Returns the experience since `level` began, and how much the level needs. At the last level, it returns the
// full bar of the level before. `endOf` returns the experience at which a level ends; like `exp`, it is
// counted from the first level on.
template <class EndOf>
HeroBar makeBar(int level, bool isLast, int64_t exp, EndOf endOf) {
    const auto beginOf = [&](int l) { return l > 1 ? int64_t(endOf(l - 1)) : 0; };
    const int shown = isLast ? level - 1 : level;
    const int whole = int(int64_t(endOf(shown)) - beginOf(shown));
    return {isLast ? whole : int(exp - beginOf(level)), whole};
}

}  // namespace

std::string HeroBar::text() const { return engine::formatText("%d/%d", value, maximum); }

HeroBar HeroExpBar(uint16_t kind, int level, int64_t exp) {
    const auto endOf = [=](int l) { return heroTables().GetHeroUpgradeExp(kind, uint8_t(l)); };
    return makeBar(level, level > 1 && endOf(level) == 0, exp, endOf);
}

HeroBar HeroSkillBar(uint16_t kind, int level, int64_t exp) {
    const auto endOf = [=](int l) { return heroTables().GetHeroSkillUpgradeExp(kind, uint8_t(l)); };
    return makeBar(level, level > 1 && level >= HeroSkillLevels(kind), exp, endOf);
}

// Asks the table for the level at the highest possible experience.
int HeroSkillLevels(uint16_t kind) { return heroTables().GetHeroSkillLevel(kind, UINT32_MAX); }

int HeroSkillLevels(const Hero& hero) {
    const int fromFate = hero.GetSkillLvlAll() - hero.GetSkillLvl();
    return HeroSkillLevels(hero.GetBaseID()) + fromFate;
}

void RunningBar::show(const Hero& pupil) {
    level = pupil.GetSkillLvl();
    bar = barOf(pupil.GetBaseID(), level, pupil.GetSkillExp());
}

bool RunningBar::isBehind(const Hero& pupil) const {
    return level != pupil.GetSkillLvl() ||
           bar.value != barOf(pupil.GetBaseID(), level, pupil.GetSkillExp()).value;
}

void RunningBar::step(const Hero& pupil) {
    const bool rises = level < pupil.GetSkillLvl();
    const int target = rises ? bar.maximum : barOf(pupil.GetBaseID(), level, pupil.GetSkillExp()).value;
    bar.value = std::min(bar.value + std::max(bar.maximum / 20, 1), target);
    if (bar.value < target) return;
    runs = rises;
    if (!rises) return;
    bar = barOf(pupil.GetBaseID(), ++level, 0);
    if (!bar.full()) bar.value = 0;  // the next level begins empty, unless it is the last
}
