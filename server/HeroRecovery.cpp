// Dead heroes recover for a while, or at once for sparks.

#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Pets.h"
#include "server/Town.h"

namespace sample {

namespace {

void wake(Account& me, uint8_t id) {
    me.get<Heroes>().recover.erase(id);
    me.send(MSG_RESP_RELIVEHERO{{}, id});
}

void reviveForSparks(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1518
    const auto id = uint8_t(m.value);
    if (me.get<Heroes>().recover.contains(id) && pay(me, Sparks, tables().GetHeroRevivCash())) wake(me, id);
}

void recover(Account& me) {
    const auto beds = me.get<Heroes>().recover;
    for (auto [id, well] : beds)
        if (now() >= well) wake(me, id);
}

}  // namespace

void startRecovery(Account& me, const Hero& hero, double when) {
    int faster = 0;  // percent
    for (const Building& building : me.get<Town>().buildings)
        if (const T_BuildLvlInfo* level = levelOf(building); level && isA(building, HouseKind::CallingBell))
            faster = level->Resurrection;
    const double inBed = reviveSeconds(levelOf(hero), faster) * habitFactor(me, PetsRecovery);
    me.get<Heroes>().recover[hero.id] = (when > 0 ? when : now()) + seconds(inBed);
}

void reviveForBattle(Account& me, bool all) {
    // The client sees at once that a hero dies, the server only with the next report of the battle. So the
    // hero recovers a little earlier in the client.
    constexpr double reportsLate = 3'000;
    MSG_RESP_HERO_AUTORELIVE m{};
    const auto beds = me.get<Heroes>().recover;
    for (auto [id, well] : beds) {
        if (!hasPost(me, id)) continue;
        const bool isUp = well < now() + reportsLate;
        if (!isUp && !(all && pay(me, Sparks, tables().GetHeroRevivCash()))) continue;
        me.get<Heroes>().recover.erase(id);
        m.heroes[m.count++] = id;
    }
    if (all || m.count) me.send(m);
}

void InstallHeroRecovery() {
    eachStep(recover);
    on(1518, reviveForSparks);
}

}  // namespace sample
