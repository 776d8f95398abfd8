#include "Classes/Logic/Player/LentHeroes.h"

#include <algorithm>

#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"

namespace {

std::vector<Hero*>& lent() {
    // From the first call on, the list is cleared whenever the player enters the main city or the loading
    // screen.
    static std::vector<Hero*> heroes = [] {
        onStateSwitch([](const GameStateInfo&, const GameStateInfo& to) {
            if (to.state == StateMainCity || to.state == StateLoading) lent().clear();
        });
        return std::vector<Hero*>{};
    }();
    return heroes;
}

}  // namespace

void LentHeroes::lend(std::vector<Hero*> heroes) { lent() = std::move(heroes); }
const std::vector<Hero*>& LentHeroes::all() { return lent(); }

Hero* LentHeroes::findFighter(uint32_t id) {
    if (lent().empty()) return ownHero(id);
    const auto found = std::find_if(lent().begin(), lent().end(),
                                    [id](const Hero* hero) { return uint32_t(hero->GetID()) == id; });
    return found == lent().end() ? nullptr : *found;
}
