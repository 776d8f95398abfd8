#include "server/Defenders.h"

#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/TownField.h"

namespace sample {

void loseAttacker(Account& me, bool isHero, uint16_t id) {
    Siege& siege = me.get<Siege>();
    if (isHero)
        std::erase(siege.heroes, id);
    else
        --siege.soldiers;
}

void defendHome(Account& me, E_Game_State mode) {
    checkMoves(me);
    OwnTown town{.houses = filledTown(me), .towers = me.get<Heroes>().towers, .isHome = true};
    std::ranges::sort(town.houses, {}, &Building::id);  // the game adds them in this order
    me.get<Siege>() = {};
    defendTown(me, town, mode, RaidKind());
}

void teach(Account& me, std::span<const uint8_t> heroes, int experience) {
    if (heroes.empty()) return;
    const auto share = uint32_t(experience / int(heroes.size()));
    MSG_RESP_MOSTERAWARDHEROEXP m{};
    for (uint8_t id : heroes)
        if (Hero* hero = me.get<Heroes>().find(id); hero && size_t(m.count) < std::size(m.heroes)) {
            hero->exp += share;
            m.heroes[m.count++] = {id, hero->exp, hero->peakExp};
        }
    if (m.count) me.send(m, m.heroes, m.count);
}

}  // namespace sample
