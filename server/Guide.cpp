#include "server/Guide.h"

#include "Classes/Net/NetCenter/GuideMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

constexpr int64_t bits(std::initializer_list<Guide> guides) {
    int64_t mask = 0;
    for (Guide guide : guides) mask |= guideBit(guide);
    return mask;
}
using enum Guide;
// `FirstHour`: the guides that `Learner` has finished at the start. `LastOnes`: those that `Climber` hasn't.
constexpr int64_t FirstHour = bits({HeroAltar, HeroSite, DungenSub, Battle, SpellFirecracker, SpellHail,
                                    SpellKettle, Cartoon, FirstBattle, FirstBattleEnd, Barracks, Name});
constexpr int64_t LastOnes = bits({CampActive, CampDungeon, BuildingCamp, TowerEvolution, SoulArms, SandTable,
                                   HeroPosy, BuildingTotem, HeroAwake});

struct Guides {
    explicit Guides(Account& owner) : finished(owner.userId == Newcomer ? 0 : INT64_MAX) {
        if (owner.userId == Learner) finished = FirstHour;
        if (owner.userId == Climber) finished &= ~LastOnes;
    }
    int64_t finished;  // a bit for each guide that the player has finished
};

}  // namespace

bool wasGuided(Account& me, Guide guide) { return me.get<Guides>().finished & guideBit(guide); }

void InstallGuide() {
    on(+[](Account& me, const MSG_REQUEST_UPDATEGUIDE& m) { me.get<Guides>().finished = m.finished; });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.guides = owner.get<Guides>().finished; });
}

}  // namespace sample
