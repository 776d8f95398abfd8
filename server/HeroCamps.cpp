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
    std::array<uint16_t, 3> levels{};  // the guardians' levels, by race; 0: not woken yet
};

}  // namespace

void InstallHeroCamps() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        const auto& levels = owner.get<HeroCamps>().levels;
        if (kind && kind->Race >= 1 && kind->Race <= levels.size())
            spec.protectorLevel = uint8_t(levels[kind->Race - 1u]);
    });
    // The client sets these levels on heroes when it receives them, so this has to be sent before them.
    ofTown([](Account& owner, Account& reader) {
        if (&owner != &reader) return;
        MSG_RESP_PROTECTORS_INFO m{};
        std::ranges::copy(owner.get<HeroCamps>().levels, m.levels);
        reader.send(m);
    });
    onlyWhile(hasBuilt<Houses::FolkMoot>, {4202, numberOf<MSG_REQUEST_PROTECTOR_UPGRADE>});
    on(4202, [](Account& me) {
        for (uint16_t& level : me.get<HeroCamps>().levels) level = std::max<uint16_t>(level, 1);
        me.send(MSG_RESP_PROTECTOR_UPGRADE{{4203}, 0, 0});
    });
    on(+[](Account& me, const MSG_REQUEST_PROTECTOR_UPGRADE& m) {
        const uint16_t camp = m.camp;
        MSG_RESP_PROTECTOR_UPGRADE answer{{4205}, uint8_t(camp), 1};
        if (camp >= 1 && camp <= 3) {
            uint16_t& level = me.get<HeroCamps>().levels[camp - 1u];
            const T_HeroCampLvlInfo* now = tables().GetHeroCampLvlInfo(camp, level);
            if (now && tables().GetHeroCampLvlInfo(camp, uint16_t(level + 1)) && payAll(me, now->Resources)) {
                ++level;
                answer.result = 0;
            }
        }
        me.send(answer);
    });
}

}  // namespace sample
