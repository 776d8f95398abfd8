// Members of a guild fight the thieves who steal fire from its flame.
#include <algorithm>
#include <utility>

#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "server/Feature.h"
#include "server/Flame.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/Raid.h"

namespace sample {

const FlameTries* defenderAgainst(World& world, int32_t thief) {
    for (Account* player : world.players())
        if (const FlameTries& tries = player->get<FlameTries>();
            tries.thief == thief && !isGone(*player) && now() < tries.fightEnds)
            return &tries;
    return nullptr;
}

UnseenFight flameFight(Account& guard, const MSG_RESP_FLAME_DEFEND& fight, uint32_t seed) {
    constexpr int longest = 200;  // seconds; more than the client's time limit
    const auto stand = [](HeroSpec hero, E_Game_Camp_State camp) {
        return [=](const SceneStage& stage) mutable {
            if (const auto at = SceneBattleBridge::flamePlace(camp, stage)) {
                hero.x = uint16_t(at->x);
                hero.y = uint16_t(at->y);
            }
            return std::vector{hero};
        };
    };
    const Hero* own = guard.get<Heroes>().find(uint32_t(fight.ownHero));
    return {.mode = StateFlame,
            .seed = seed,
            .seconds = longest,
            .attackers = stand(own ? specOf(guard, *own) : HeroSpec{}, CampAttacker),
            .defenders = stand(SceneBattleBridge::flameThief(fight), CampDefender),
            .attackersLook = Facing::DownRight,
            .othersLook = Facing::UpLeft};
}

namespace {

// Plays the fight in advance. Players can't act during it, so the winner and the duration are known from the
// beginning.
void simulateFight(Account& me, const MSG_RESP_FLAME_DEFEND& fight) {
    constexpr double getsThere = ms(Minute);  // for the client to begin the fight
    constexpr double fastest = 4;             // how many times faster a client may play it
    FlameTries& mine = me.get<FlameTries>();
    const UnseenFight::End end = flameFight(me, fight, me.get<Raid>().seed).play();
    mine.fightEnds = now() + getsThere + ms(end.seconds);
    mine.mayWinFrom = end.winner > 0 ? now() + ms(end.seconds) / fastest : 0;
}

// Fills in the thief's hero. A player's hero has what he has learned and wears, and his pet. His kind and
// level are those of the time when he set out.
void describeThief(World& world, const FlameRunner& thief, MSG_RESP_FLAME_DEFEND& m) {
    m.enemyHero = 1;
    m.skillLevel = 1;
    Account* owner = isSimulated(thief.userId) ? nullptr : world.find(thief.userId);
    if (const Hero* hero = owner ? owner->get<Heroes>().find(thief.hero) : nullptr) {
        const HeroSpec spec = specOf(*owner, *hero);
        describe(m, spec);
        m.skillLevel = uint16_t(spec.skillLevel);
        m.petSkillExp = spec.pet.skillExp.value_or(0);
        m.pet = spec.pet.kind;
        m.petLevel = uint16_t(spec.pet.level);
        m.soulArms = spec.soulArms;
        m.skin = spec.skin;
    }
    m.kind = thief.kind;
    m.level = thief.level;
}

// Whether the player can fight this thief with this hero, or why not.
MSG_RESP_FLAME_DEFEND::Result mayFight(Account& me, const Hero* hero, const FlameRunner* thief) {
    using Answer = MSG_RESP_FLAME_DEFEND;
    if (!hero || !isFreeForFlame(me, *hero)) return Answer::NoHero;
    if (!thief) return Answer::ThiefIsGone;
    if (defenderAgainst(me.world, thief->number)) return Answer::ThiefIsFought;
    return me.get<FlameTries>().defences >= Flame::MostTries ? Answer::NoTry : Answer::Fights;
}

void fightThief(Account& me, const MSG_REQUEST_FLAME_DEFEND& request) {  // message 2412
    const Club* club = clubOf(me);
    if (!club) return;
    FlameTries& mine = me.get<FlameTries>();
    const auto& runners = flameOf(me.world, club->id).runners;
    const auto found = std::ranges::find(runners, request.number, &FlameRunner::number);
    const FlameRunner* thief = found == runners.end() ? nullptr : &*found;
    MSG_RESP_FLAME_DEFEND m{};
    m.result = mayFight(me, me.get<Heroes>().find(request.hero), thief);
    if (m.result == m.Fights) {
        useFlameTry(mine.defences, mine.defencesBack);
        startWatchedBattle(me);
        me.get<Raid>().since = 0;  // so that the client can't report losses or loot
        mine.thief = thief->number;
        m.ownHero = int32_t(request.hero);
        describeThief(me.world, *thief, m);
        simulateFight(me, m);
    }
    m.defences = mine.defences;
    m.restoredIn = triesRestoredIn(mine.defences, mine.defencesBack);
    me.send(m);
}

void handleResult(Account& me, const MSG_REQUEST_FLAME_DEFEND_RESULT& request) {  // message 2414
    const Club* club = clubOf(me);
    FlameTries& mine = me.get<FlameTries>();
    const int32_t number = std::exchange(mine.thief, 0);
    const bool won = request.won && mine.mayWinFrom > 0 && now() >= mine.mayWinFrom;
    if (!club || !number || !won) return;
    ClubFlame& flame = flameOf(me.world, club->id);
    const auto thief = std::ranges::find(flame.runners, number, &FlameRunner::number);
    if (thief == flame.runners.end()) return;
    const FlameRunner stopped = *thief;
    flame.runners.erase(thief);
    tellOwner(me.world, stopped);
    constexpr uint16_t savedFire = 1;
    feed(flame, savedFire);
    countHelp(me.world, me.userId, now());
    earnPledges(me, ThiefStopped);
    tellFlame(me.world, *club);
}

void endFight(Account& me) { me.get<FlameTries>().thief = 0; }

}  // namespace

void InstallFlameFights() {
    on(fightThief);
    on(handleResult);
    // A login ends a fight against a thief, and so does setting out to another battle.
    beforeNextBattle(endFight);
    whileAway(endFight);
}

}  // namespace sample
