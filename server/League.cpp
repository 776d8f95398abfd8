// The league: ten towns, none weaker than the one before, and a ranking of players.
#include "server/League.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "server/BattlePower.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/HeroTeams.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr uint8_t Stages = League::Stages;

struct LeagueClimb {
    int64_t day = -1;
    uint8_t wins = 0,                   // stages won on `day`, since the last reset
        searches = LeagueSearchesADay;  // searches for another opponent left on `day`
    int32_t points = 0;
    std::vector<uint8_t> fallen;  // ids of the dead heroes
    uint32_t next = 0;            // counts opponents, so that the next search finds another one
    int32_t paidForDefeat = 0;    // destroyed percent for which defeats in this stage have paid
    auto fields() { return std::tie(day, wins, searches, points, fallen, next, paidForDefeat); }
};

void restartStages(LeagueClimb& climb) {
    climb.wins = 0;
    climb.paidForDefeat = 0;
    climb.searches = LeagueSearchesADay;
    climb.fallen.clear();
}

LeagueClimb& today(Account& me) {
    LeagueClimb& climb = me.get<LeagueClimb>();
    if (isNewDay(climb.day)) restartStages(climb);
    return climb;
}

// At midnight all dead heroes revive: tells a player who is still in the game.
void reviveAtMidnight(Account& me) {
    const bool restsStill = !me.get<LeagueClimb>().fallen.empty();
    if (today(me).fallen.empty() && restsStill) sendHeroExtras(me);
}

void findOpponent(Account& me, const MSG_REQUEST_LEAGUEPLAYER& request) {  // message 1045
    LeagueClimb& climb = today(me);
    const bool looksFurther = me.get<Raid>().league && me.get<Raid>().enemy;
    MSG_RESP_LEAGUEPLAYER m{};
    m.opponent = m.Nobody;
    if (looksFurther && !climb.searches) return me.send(m);  // his game has no button for it any more
    climb.searches -= looksFurther;
    Account* enemy = nullptr;
    if (request.stage == climb.wins + 1u && request.stage <= Stages) {
        // The villagers have the same towns as `World::simulatedPlayers`, which are sorted by size: each
        // stage has several villagers with the same town.
        const auto kinds = int64_t(World::simulatedPlayers().size());
        const int64_t kind = (request.stage - 1) * kinds / Stages;
        enemy = me.world.find(FirstVillager + kind + climb.next++ % (World::Villagers / kinds) * kinds);
    }
    if (!enemy || enemy == &me) return me.send(m);
    m.opponent = enemy->userId;
    me.send(m);
    startBattle(me, *enemy, {.practice = true, .league = true});
    sendChosenHeroes(me, {.oneOfAFamily = false});
    attackTown(me, *enemy, StateLeague);
}

void reset(Account& me) {  // message 1675
    const bool may = take(me, LeagueEraser);
    if (may) restartStages(today(me));
    me.send(MSG_RESP_LEAGUE_RESET{{}, !may});
}

std::vector<Points> ranks(Account& me) {
    std::vector<Points> points;
    for (int64_t i = 0; i < World::Villagers / 2; ++i) {
        Account* villager = me.world.find(FirstVillager + i);
        if (villager)
            points.push_back({.userId = villager->userId,
                              .first = int32_t(villager->get<Profile>().battlePower()),
                              .second = int32_t(900 - 21 * i),
                              .secondCounts = true});
    }
    if (me.get<LeagueClimb>().points)
        points.push_back({.userId = me.userId,
                          .first = int32_t(me.get<Profile>().battlePower()),
                          .second = me.get<LeagueClimb>().points,
                          .secondCounts = true});
    return points;
}

}  // namespace

bool isDeadInLeague(Account& me, uint8_t hero) {
    const auto& fallen = today(me).fallen;
    return std::find(fallen.begin(), fallen.end(), hero) != fallen.end();
}

void finishLeague(Account& me, MSG_RESP_FINISHBATTLE& m, bool won) {
    LeagueClimb& climb = today(me);
    // A defeat is rewarded for the destroyed percent of the town. After another defeat in the same stage,
    // only the percent above the highest so far is rewarded.
    const int percent = std::max(percentOf(m.result) - climb.paidForDefeat, 0);
    climb.paidForDefeat = won ? 0 : climb.paidForDefeat + percent;
    const LeaguePrize comfort{.honor = percent / 5, .points = percent / 10};
    const LeaguePrize prize = won ? League::prizeFor(me.get<Profile>().battlePower(), climb.wins) : comfort;
    m.leaguePoints = uint16_t(prize.points);
    m.honor = prize.honor;
    climb.points += m.leaguePoints;
    earn(me, Thanks, m.leaguePoints);
    if (!won) return;
    if (climb.wins < Stages) ++climb.wins;
    did(me, Deed::LeagueBattle);
}

void InstallLeague() {
    eachStep(reviveAtMidnight);
    whenHeroRemoved([](Account& me, uint8_t hero) { std::erase(me.get<LeagueClimb>().fallen, hero); });
    inTriesLeft([](Account& me, TriesLeft& m) { m.league = uint16_t(Stages - today(me).wins); });
    inRaidReport([](Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m) {
        if (!raid.league) return;
        m.experience = raid.lessons();  // unlike other practice battles
        finishLeague(me, m, raid.isWon());
    });
    whenHeroDies([](Account& me, uint8_t hero) {
        if (me.get<Raid>().league) me.get<LeagueClimb>().fallen.push_back(hero);
    });
    onlyWhile(hasOpened<FeatureLeague>, {numberOf<MSG_REQUEST_LEAGUEPLAYER>});
    on(findOpponent);
    on(1675, reset);
    onRanking(RankLeague, ranks);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const LeagueClimb& climb = today(owner);
        m.leagueWins = climb.wins;
        m.leagueAttempts = climb.searches;
        m.leaguePoints = climb.points;
    });
}

}  // namespace sample
