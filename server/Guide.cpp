#include "server/Guide.h"

#include <initializer_list>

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
constexpr int64_t AllGuides = INT64_MAX;
// The guides that the player `Learner` has finished.
constexpr int64_t FirstHour = bits({HeroAltar, HeroSite, DungenSub, Battle, SpellFirecracker, SpellHail,
                                    SpellKettle, Cartoon, FirstBattle, FirstBattleEnd, Barracks, Name});
// The guides that the player `Climber` hasn't finished yet.
constexpr int64_t LastOnes = bits({CampActive, CampDungeon, BuildingCamp, TowerEvolution, SoulArms, SandTable,
                                   HeroPosy, BuildingTotem, HeroAwake});

int64_t finishedAtStart(int64_t userId) {
    switch (userId) {
        case Newcomer: return 0;
        case Learner: return FirstHour;
        case Climber: return AllGuides & ~LastOnes;
        default: return AllGuides;
    }
}

struct Guides {
    explicit Guides(Account& owner) : finished(finishedAtStart(owner.userId)) {}
    int64_t finished;  // a bit for each guide that the player has finished
};

}  // namespace

bool wasGuided(Account& me, Guide guide) { return me.get<Guides>().finished & guideBit(guide); }

void InstallGuide() {
    on(+[](Account& me, const MSG_REQUEST_UPDATEGUIDE& m) { me.get<Guides>().finished = m.finished; });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.guides = owner.get<Guides>().finished; });
}

}  // namespace sample
