// Relics. A player who has none yet may unlock those whose conditions his game finds met.
#include "Classes/Net/HallowRecords.h"
#include "server/Feature.h"

namespace sample {

namespace {

// Each relic has four levels, and an equipment id for each of them.
constexpr int Levels = 4;
int levelOf(uint8_t equipment) { return (equipment - 1) % Levels + 1; }
uint8_t firstLevelOf(int32_t relic) { return uint8_t((relic - 1) * Levels + 1); }

struct HeroHallows {
    std::vector<uint8_t> owned{1};
    std::map<uint8_t, uint8_t> carried;  // by hero
    auto fields() { return std::tie(owned, carried); }
};

void tellOwned(Account& me) {
    MSG_RESP_HALLOW_INFO m{{sizeof m, 2901}, 0, {}, {}};
    for (uint8_t equipment : me.get<HeroHallows>().owned) m.equipment[m.count++] = equipment;
    me.send(m);
}

void equip(Account& me, const MSG_REQUEST_HALLOW_EQUIP& m) {
    HeroHallows& hallows = me.get<HeroHallows>();
    std::erase_if(hallows.carried, [&](const auto& entry) { return entry.second == m.equipment; });
    MSG_RESP_HALLOW_EQUIP answer{{sizeof answer, 2903}, 0, m.equipment, 0, {}, 0};
    for (uint8_t hero : Message::entries(m.heroes, m.count)) {
        hallows.carried[hero] = m.equipment;
        answer.heroes[answer.count++] = hero;
    }
    me.send(answer);
}

void raise(Account& me, const MSG_REQUEST_VALUE& m) {
    const auto equipment = uint8_t(m.value);
    HeroHallows& hallows = me.get<HeroHallows>();
    const auto owned = std::find(hallows.owned.begin(), hallows.owned.end(), equipment);
    const bool raised = owned != hallows.owned.end() && levelOf(equipment) < Levels &&
                        pay(me, Thanks, 500 * levelOf(equipment) * levelOf(equipment));
    if (raised) {
        ++*owned;
        for (auto& [hero, carried] : hallows.carried) carried = uint8_t(carried + (carried == equipment));
    }
    me.send(MSG_RESP_HALLOW_CHANGE{{sizeof(MSG_RESP_HALLOW_CHANGE), 2905}, uint8_t(!raised), equipment});
}

void unlock(Account& me, const MSG_REQUEST_VALUE& m) {
    me.get<HeroHallows>().owned.push_back(firstLevelOf(m.value));
    me.send(MSG_RESP_HALLOW_CHANGE{{sizeof(MSG_RESP_HALLOW_CHANGE), 2907}, 0, uint8_t(m.value)});
}

}  // namespace

void InstallHeroHallows() {
    atLogin(tellOwned);
    on(2900, [](Account& me, const Message&) { tellOwned(me); });
    on(2902, equip);
    on(2904, raise);
    on(2906, unlock);
}

}  // namespace sample
