#include "Classes/UI/Heroes/HeroTeachers.h"

#include <algorithm>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_ListBox.h"

bool canBeUsedUp(const Hero& hero) {
    if (!hero.GetHeroInfo() || hero.site || hero.locked || hero.HasPosys() || hero.companion) return false;
    if (!hero.fights()) return true;
    return !hero.tower && !hero.totem && !CHeroTeamMgr::Instance()->IsHeroInTeam(TeamAny, hero);
}

std::vector<const Hero*> teachersOf(const Hero* pupil) {
    std::vector<const Hero*> teachers, fighters;  // `teachers`: at first those who never fight
    for (auto [id, hero] : ownHeroes())
        if (hero != pupil && canBeUsedUp(*hero)) (hero->fights() ? fighters : teachers).push_back(hero);
    std::stable_sort(teachers.begin(), teachers.end(), [](const Hero* a, const Hero* b) {
        return std::pair(a->GetBaseID(), a->GetLvl()) < std::pair(b->GetBaseID(), b->GetLvl());
    });
    std::stable_sort(fighters.begin(), fighters.end(), SortHero);  // the strongest first
    teachers.insert(teachers.end(), fighters.rbegin(), fighters.rend());
    return teachers;
}

bool ChosenTeachers::has(uint32_t hero) const { return hero && std::ranges::count(slots, hero); }

void ChosenTeachers::toggle(uint32_t hero) {
    const bool wasChosen = has(hero);
    const auto slot = std::ranges::find(slots, wasChosen ? hero : 0);
    if (slot != slots.end()) *slot = wasChosen ? 0 : hero;
}

void ChosenTeachers::dropMissing() {
    std::ranges::replace_if(
        slots, [](uint32_t id) { return !ownHero(id); }, 0);
}

std::vector<uint32_t> ChosenTeachers::ids() const {
    std::vector<uint32_t> heroes(slots.begin(), slots.end());
    std::erase(heroes, 0);
    return heroes;
}

std::vector<uint32_t> ChosenTeachers::suggest(D_ListBox* teachers) const {
    const size_t free = slots.size() - ids().size();
    std::vector<uint32_t> heroes;
    for (int i = 0; i < teachers->Count() && heroes.size() < free; ++i) {
        const auto id = uint32_t(teachers->Data(i)->Find("HeroCanvs")->getTag());
        const Hero* hero = ownHero(id);
        if (!hero || has(id) || hero->GetLvl() > 1) continue;
        if (!hero->fights() || hero->GetHeroInfo()->Quality < QualityPurple) heroes.push_back(id);
    }
    return heroes;
}
