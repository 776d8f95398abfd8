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

void revive(Account& me, uint8_t id) {
    me.get<Heroes>().recover.erase(id);
    me.send(MSG_RESP_RELIVEHERO{.hero = id});
}

void reviveForSparks(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1518
    const auto id = uint8_t(m.value);
    if (me.get<Heroes>().recover.contains(id) && pay(me, Sparks, tables().GetHeroRevivCash())) revive(me, id);
}

void reviveRecovered(Account& me) {
    const auto dead = me.get<Heroes>().recover;  // a copy, since `revive` removes heroes from the list
    for (auto [id, recovered] : dead)
        if (now() >= recovered) revive(me, id);
}

}  // namespace

void startRecovery(Account& me, const Hero& hero, double when) {
    int faster = 0;  // percent that the Calling Bell saves
    for (const Building& building : me.get<Town>().buildings)
        if (const T_BuildLvlInfo* level = levelOf(building); level && isA(building, HouseKind::CallingBell))
            faster = level->Resurrection;
    const double duration = reviveSeconds(levelOf(hero), faster) * habitFactor(me, PetsRecovery);
    me.get<Heroes>().recover[hero.id] = (when > 0 ? when : now()) + seconds(duration);
}

void reviveForBattle(Account& me, bool all) {
    // The client sees at once that a hero dies, the server only with the next report of the battle. So the
    // hero recovers a little earlier in the client.
    constexpr double reportsLate = ms(3);
    MSG_RESP_HERO_AUTORELIVE m{};
    const auto dead = me.get<Heroes>().recover;  // a copy, since heroes are removed from the list
    for (auto [id, recovered] : dead) {
        if (!hasPost(me, id)) continue;
        const bool isAliveInClient = recovered < now() + reportsLate;
        const bool revived = isAliveInClient || (all && pay(me, Sparks, tables().GetHeroRevivCash()));
        if (!revived) continue;
        me.get<Heroes>().recover.erase(id);
        m.heroes[m.count++] = id;
    }
    if (all || m.count) me.send(m);  // `all`: the player has asked for it, and gets an answer in any case
}

void InstallHeroRecovery() {
    eachStep(reviveRecovered);
    on(1518, reviveForSparks);
}

}  // namespace sample
