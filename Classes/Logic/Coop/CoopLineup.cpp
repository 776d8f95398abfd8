#include "Classes/Logic/Coop/CoopLineup.h"

#include <algorithm>
#include <vector>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"

namespace {

// The heroes of the saved line-up, without those whom the player no longer has.
std::vector<const Hero*> savedHeroes() {
    std::vector<const Hero*> heroes;
    for (int32_t id : UserLocalData::Instance()->heroes(LocalCoop))
        if (const Hero* hero = id > 0 ? GetMainPlayer()->GetHeroById(uint32_t(id)) : nullptr)
            heroes.push_back(hero);
    return heroes;
}

}  // namespace

CoopTeam CoopLineup::team() {
    UserLocalData& saved = *UserLocalData::Instance();
    HeroIds heroes = saved.heroes(LocalCoop);
    std::sort(heroes.begin(), heroes.end());
    CoopTeam team{.spell = uint16_t(saved.GetNumber(LocalCoop)), .heroes = {}};
    for (size_t i = 0; i < std::min(heroes.size(), CoopTeam::Heroes); ++i)
        team.heroes[i] = uint16_t(heroes[i]);
    return team;
}

bool CoopLineup::isComplete() { return savedHeroes().size() == CoopTeam::Heroes; }

int64_t CoopLineup::power() {
    int64_t sum = 0;
    for (const Hero* hero : savedHeroes()) sum += hero->GetPower();
    return sum / PowerPart;
}
