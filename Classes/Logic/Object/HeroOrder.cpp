#include "Classes/Logic/Object/HeroOrder.h"

#include <tuple>

#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Object/Hero.h"

bool SortHero(const Hero* a, const Hero* b) {
    auto rank = [](const Hero& h) {
        static const T_HeroInfo unknown;
        const T_HeroInfo& kind = h.GetHeroInfo() ? *h.GetHeroInfo() : unknown;
        return std::tuple(-int(h.GetTopLevel()), -kind.Awake, -int(kind.Quality), -int64_t(h.GetLvl()),
                          kind.UnFight, kind.Id);
    };
    return rank(*a) < rank(*b);
}

bool SortHeroInfo(const T_HeroInfo* a, const T_HeroInfo* b) {
    auto rank = [](const T_HeroInfo& h) { return std::tuple(-h.Awake, -int(h.Quality), !h.UnFight, h.Id); };
    return rank(*a) < rank(*b);
}
