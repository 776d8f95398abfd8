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

// Returns the player's climb. The first call of each day lets him begin again with the first town.
LeagueClimb& climbOf(Account& me) {
    LeagueClimb& climb = me.get<LeagueClimb>();
    if (isNewDay(climb.day)) restartStages(climb);
    return climb;
}

// Tells a player who is in the game at midnight that `climbOf` has revived his dead heroes.
void reviveAtMidnight(Account& me) {
    const bool hadFallen = !me.get<LeagueClimb>().fallen.empty();
    const bool hasFallen = !climbOf(me).fallen.empty();
    if (hadFallen && !hasFallen) sendHeroExtras(me);
}

// Returns a villager whose town suits the stage, each time another villager. The villagers have copies of the
// towns of `World::simulatedPlayers`: from the smallest to the largest, then again from the smallest, and so
// on.
Account* townFor(uint32_t stage, LeagueClimb& climb, World& world) {
    const auto towns = int64_t(World::simulatedPlayers().size());
    const int64_t town = (stage - 1) * towns / Stages;
    const int64_t round = climb.next++ % (World::Villagers / towns);
    return world.find(FirstVillager + town + round * towns);
}

void findOpponent(Account& me, const MSG_REQUEST_LEAGUEPLAYER& request) {  // message 1045
    LeagueClimb& climb = climbOf(me);
    MSG_RESP_LEAGUEPLAYER m{};
    m.opponent = m.Nobody;
    // A player who is already at a town of the league wants another one in its place.
    if (me.get<Raid>().league && me.get<Raid>().enemy) {
        if (!climb.searches) return me.send(m);  // his game has no button for it any more
        --climb.searches;
    }
    const bool isNext = request.stage == climb.wins + 1u && request.stage <= Stages;
    Account* enemy = isNext ? townFor(request.stage, climb, me.world) : nullptr;
    if (!enemy || enemy == &me) return me.send(m);
    m.opponent = enemy->userId;
    me.send(m);
    startBattle(me, *enemy, {.practice = true, .league = true});
    sendChosenHeroes(me, {.oneOfAFamily = false});
    attackTown(me, *enemy, StateLeague);
}

void reset(Account& me) {  // message 1675
    const bool hadEraser = take(me, LeagueEraser);
    if (hadEraser) restartStages(climbOf(me));
    me.send(MSG_RESP_LEAGUE_RESET{.refused = !hadEraser});
}

Points ranked(Account& player, int32_t points) {
    return {.userId = player.userId,
            .first = int32_t(player.get<Profile>().battlePower()),
            .second = points,
            .secondCounts = true};
}

// Half of the villagers take part, with fixed points, and the player once he has won some.
std::vector<Points> ranks(Account& me) {
    constexpr int32_t most = 900, apart = 21;
    std::vector<Points> all;
    for (int32_t i = 0; i < World::Villagers / 2; ++i)
        if (Account* villager = me.world.find(FirstVillager + i))
            all.push_back(ranked(*villager, most - apart * i));
    if (const int32_t own = me.get<LeagueClimb>().points) all.push_back(ranked(me, own));
    return all;
}

}  // namespace

bool isDeadInLeague(Account& me, uint8_t hero) { return std::ranges::count(climbOf(me).fallen, hero); }

void finishLeague(Account& me, MSG_RESP_FINISHBATTLE& m, bool won) {
    LeagueClimb& climb = climbOf(me);
    LeaguePrize prize;
    if (won) {
        prize = League::prizeFor(me.get<Profile>().battlePower(), climb.wins);
        climb.paidForDefeat = 0;
    } else {
        // A defeat is rewarded for the destroyed percent of the town. After another defeat in the same stage,
        // only the percent above the highest so far is rewarded.
        const int percent = std::max(percentOf(m.result) - climb.paidForDefeat, 0);
        prize = {.honor = percent / 5, .points = percent / 10};
        climb.paidForDefeat += percent;
    }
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
    inTriesLeft([](Account& me, TriesLeft& m) { m.league = uint16_t(Stages - climbOf(me).wins); });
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
        const LeagueClimb& climb = climbOf(owner);
        m.leagueWins = climb.wins;
        m.leagueAttempts = climb.searches;
        m.leaguePoints = climb.points;
    });
}

}  // namespace sample
