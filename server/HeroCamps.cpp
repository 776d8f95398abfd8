// The guardians of the three races: unlocked together, upgraded one by one.
#include <algorithm>
#include <array>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Town.h"

namespace sample {

namespace {

struct HeroCamps {
    std::array<uint16_t, RaceCount> levels{};  // the guardians' levels, by race - 1; 0: not woken yet
};

void wakeAll(Account& me) {  // message 4202
    for (uint16_t& level : me.get<HeroCamps>().levels) level = std::max<uint16_t>(level, 1);
    me.send(MSG_RESP_PROTECTOR_UPGRADE{.head = {4203}});
}

// Takes the price of the guardian's next level. False if he sleeps, has his highest level, or the price can't
// be paid.
bool payForNext(Account& me, uint16_t race, uint16_t level) {
    const T_HeroCampLvlInfo* now = tables().GetHeroCampLvlInfo(race, level);
    const T_HeroCampLvlInfo* next = tables().GetHeroCampLvlInfo(race, uint16_t(level + 1));
    return now && next && payAll(me, now->Resources);
}

void upgrade(Account& me, const MSG_REQUEST_PROTECTOR_UPGRADE& m) {
    bool raised = false;
    if (isRace(m.race)) {
        uint16_t& level = me.get<HeroCamps>().levels[m.race - 1u];
        raised = payForNext(me, m.race, level);
        if (raised) ++level;
    }
    me.send(MSG_RESP_PROTECTOR_UPGRADE{.head = {4205}, .race = uint8_t(m.race), .result = !raised});
}

}  // namespace

void InstallHeroCamps() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        if (kind && isRace(kind->Race))
            spec.protectorLevel = uint8_t(owner.get<HeroCamps>().levels[kind->Race - 1u]);
    });
    ofTown([](Account& owner, Account& reader) {
        if (&owner != &reader) return;
        MSG_RESP_PROTECTORS_INFO m{};
        std::ranges::copy(owner.get<HeroCamps>().levels, m.levels);
        reader.send(m);
    });
    onlyWhile(hasBuilt<Houses::FolkMoot>, {4202, numberOf<MSG_REQUEST_PROTECTOR_UPGRADE>});
    on(4202, wakeAll);
    on(upgrade);
}

}  // namespace sample
