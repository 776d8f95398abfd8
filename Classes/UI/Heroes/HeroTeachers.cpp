#include "Classes/UI/Heroes/HeroTeachers.h"

#include <algorithm>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/UI/Heroes/HeroLists.h"

bool canBeUsedUp(const Hero& hero) {
    if (!hero.GetHeroInfo() || hero.site || hero.locked || hero.HasPosys() || hero.companion) return false;
    if (hero.GetHeroInfo()->UnFight) return true;
    return !hero.tower && !hero.totem && !CHeroTeamMgr::Instance()->IsHeroInTeam(TeamAny, hero);
}

std::vector<const Hero*> teachersOf(const Hero* pupil) {
    std::vector<const Hero*> partners, fighters;
    for (auto [id, hero] : ownHeroes())
        if (hero != pupil && canBeUsedUp(*hero))
            (hero->GetHeroInfo()->UnFight ? partners : fighters).push_back(hero);
    std::stable_sort(partners.begin(), partners.end(), [](const Hero* a, const Hero* b) {
        return std::pair(a->GetBaseID(), a->GetLvl()) < std::pair(b->GetBaseID(), b->GetLvl());
    });
    std::stable_sort(fighters.begin(), fighters.end(), SortHero);
    partners.insert(partners.end(), fighters.rbegin(), fighters.rend());
    return partners;
}
