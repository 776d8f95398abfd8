// Relics, which heroes wear. Players unlock them by what they have achieved. The ids `hallow` and `equipment`
// are explained in Classes/Logic/HeroHallows/HeroHallows.h.
#include <algorithm>
#include <map>
#include <vector>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "server/Defenders.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

struct HeroHallows {
    explicit HeroHallows(Account& owner) {
        if (owner.userId == Tilda) owned = {2};  // the first relic, upgraded once
    }
    std::vector<uint8_t> owned{1};       // the player's relics, as `equipment` ids
    std::map<uint8_t, uint8_t> carried;  // the `equipment` that a hero wears, by the hero's id
    auto fields() { return std::tie(owned, carried); }
};

void tellOwned(Account& me) {
    MSG_RESP_HALLOW_INFO m{};
    for (uint8_t equipment : me.get<HeroHallows>().owned) m.equipment[m.count++] = equipment;
    me.send(m);
}

// Sends which heroes wear relics.
void tellCarriers(Account& me) {
    MSG_RESP_EXTEND_HERO_INFOEX2 m{.userId = me.userId};
    for (auto [hero, equipment] : me.get<HeroHallows>().carried)
        if (m.count < std::size(m.heroes)) m.heroes[m.count++] = {.hero = hero, .hallow = equipment};
    me.send(m, m.heroes, m.count);
}

void equip(Account& me, const MSG_REQUEST_HALLOW_EQUIP& m) {
    HeroHallows& hallows = me.get<HeroHallows>();
    const auto heroes = Message::entries(m.heroes, m.count);
    const T_Hallow* relic = tables().GetHallowInfoByEqpt(m.equipment);
    const auto isAwake = [&](uint8_t id) {
        const T_HeroInfo* kind = tables().GetHeroInfo(me.get<Heroes>().find(id)->kind);
        return kind && kind->Awake;
    };
    const bool isOwned = relic && std::ranges::count(hallows.owned, m.equipment);
    if (!isOwned || heroes.size() > relic->MaxEquippedNumber) return;
    if (!areOwn(me, heroes) || !std::ranges::all_of(heroes, isAwake)) return;
    std::erase_if(hallows.carried, [&](const auto& entry) { return entry.second == m.equipment; });
    MSG_RESP_HALLOW_EQUIP answer{.result = answer.Equipped, .equipment = m.equipment};
    for (uint8_t hero : heroes) {
        hallows.carried[hero] = m.equipment;
        answer.heroes[answer.count++] = hero;
    }
    me.send(answer);
}

// Answers a request to upgrade or unlock a relic. `id` is the one in the request.
void sendChange(Account& me, Number<MSG_RESP_HALLOW_CHANGE> number, bool done, uint8_t id) {
    auto answer = blank<MSG_RESP_HALLOW_CHANGE>(number);
    answer.result = done ? answer.Done : answer.Refused;
    answer.id = id;
    me.send(answer);
}

void upgrade(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2904
    const auto equipment = uint8_t(m.value);
    HeroHallows& hallows = me.get<HeroHallows>();
    const auto owned = std::find(hallows.owned.begin(), hallows.owned.end(), equipment);
    const HallowEquipment* row = tables().GetHallowEqptInfo(equipment);
    const bool hasNext = owned != hallows.owned.end() && row && row->NextId;
    const bool upgrades = hasNext && pay(me, Thanks, row->Merit);
    if (upgrades) {
        *owned = row->NextId;
        for (auto& [hero, carried] : hallows.carried)
            if (carried == equipment) carried = row->NextId;
    }
    sendChange(me, 2905, upgrades, equipment);
}

bool isEarned(Account& me, const T_Hallow& relic) {
    using namespace ::HeroHallows;
    const int64_t number = relic.UnlockNumber;
    switch (Condition(relic.UnlockId)) {
        case DungeonStars: return hasAllStars(me, uint16_t(number));
        case DefensiveProgress: return nightsHeld(me) >= number;
        case HeroBattleProgress: return invadersBeaten(me) >= number;
        case BattlePower: return me.get<Profile>().battlePower() >= number;
        case ConditionEnd: break;
    }
    return false;
}

void unlock(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2906
    const auto hallow = uint8_t(m.value);
    auto& owned = me.get<HeroHallows>().owned;
    const T_Hallow* relic = tables().GetHallowInfoByID(hallow);
    const bool unlocks =
        relic && !relic->equipment.empty() && isEarned(me, *relic) &&
        std::ranges::none_of(owned, [&](uint8_t id) { return relic->equipment.contains(id); });
    if (unlocks) owned.push_back(relic->equipment.begin()->first);
    sendChange(me, 2907, unlocks, hallow);
}

// Returns the thanks that the player has spent on his relics.
int32_t thanksSpent(Account& me) {
    int32_t thanks = 0;
    for (uint8_t equipment : me.get<HeroHallows>().owned) {
        const T_Hallow* relic = tables().GetHallowInfoByEqpt(equipment);
        if (!relic) continue;
        for (const auto& [id, level] : relic->equipment)
            if (id < equipment) thanks += level.Merit;  // a higher level has a higher id
    }
    return thanks;
}

void recycle(Account& me) {  // message 2910
    const int32_t thanks = thanksSpent(me);
    if (thanks) {
        earn(me, Thanks, thanks);
        me.get<HeroHallows>().owned.clear();
        me.get<HeroHallows>().carried.clear();
    }
    constexpr uint8_t done = 0, nothingSpent = 1;
    me.send(MSG_RESP_HALLOWRESRECYCLE{.result = thanks ? done : nothingSpent});
}

}  // namespace

void InstallHeroHallows() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const auto& carried = owner.get<HeroHallows>().carried;
        if (const auto relic = carried.find(hero.id); relic != carried.end()) spec.hallow = relic->second;
    });
    whenHeroRemoved([](Account& me, uint8_t hero) { me.get<HeroHallows>().carried.erase(hero); });
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) {
        const auto& owned = me.get<HeroHallows>().owned;
        std::copy_n(owned.begin(), std::min(owned.size(), std::size(m.hallows)), m.hallows);
        m.recycledMerit = uint32_t(thanksSpent(me));
    });
    atLogin([](Account& me) {
        tellOwned(me);
        tellCarriers(me);
    });
    on(2900, tellOwned);
    on(equip);
    on(2904, upgrade);
    on(2906, unlock);
    on(2910, recycle);
}

}  // namespace sample
