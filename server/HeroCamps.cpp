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
    std::array<uint16_t, RaceCount> levels{};  // the guardians' levels, by race; 0: not woken yet
};

}  // namespace

void InstallHeroCamps() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        const auto& levels = owner.get<HeroCamps>().levels;
        if (kind && kind->Race >= 1 && kind->Race <= levels.size())
            spec.protectorLevel = uint8_t(levels[kind->Race - 1u]);
    });
    ofTown([](Account& owner, Account& reader) {
        if (&owner != &reader) return;
        MSG_RESP_PROTECTORS_INFO m{};
        std::ranges::copy(owner.get<HeroCamps>().levels, m.levels);
        reader.send(m);
    });
    onlyWhile(hasBuilt<Houses::FolkMoot>, {4202, numberOf<MSG_REQUEST_PROTECTOR_UPGRADE>});
    on(4202, [](Account& me) {
        for (uint16_t& level : me.get<HeroCamps>().levels) level = std::max<uint16_t>(level, 1);
        me.send(MSG_RESP_PROTECTOR_UPGRADE{.head = {4203}});
    });
    on(+[](Account& me, const MSG_REQUEST_PROTECTOR_UPGRADE& m) {
        const uint16_t race = m.race;
        auto& levels = me.get<HeroCamps>().levels;
        bool raised = false;
        if (race >= 1 && race <= levels.size()) {
            uint16_t& level = levels[race - 1u];
            const T_HeroCampLvlInfo* now = tables().GetHeroCampLvlInfo(race, level);
            raised =
                now && tables().GetHeroCampLvlInfo(race, uint16_t(level + 1)) && payAll(me, now->Resources);
            if (raised) ++level;
        }
        me.send(MSG_RESP_PROTECTOR_UPGRADE{.head = {4205}, .race = uint8_t(race), .result = !raised});
    });
}

}  // namespace sample
