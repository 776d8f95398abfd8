#include "server/RacingLadder.h"

#include <algorithm>

#include "server/DungeonTowns.h"
#include "server/Ranking.h"

namespace sample {

Ladder& ladder(World& world) {
    Ladder& all = world.sharedData().get<Ladder>();
    if (!all.places.empty()) return all;
    for (int64_t id = FirstVillager; id < FirstVillager + World::Villagers; ++id) all.places.push_back(id);
    for (const PlayerStart& simulated : World::simulatedPlayers()) all.places.push_back(simulated.userId);
    std::ranges::stable_sort(all.places, std::greater{},
                             [&](int64_t id) { return world.find(id)->get<Profile>().level; });
    return all;
}

int32_t placeOf(Account& me) {
    std::vector<int64_t>& places = ladder(me.world).places;
    auto own = std::ranges::find(places, me.userId);
    // New players begin in the middle of the ranking, or below it, above the first player whose level isn't
    // higher.
    if (own == places.end()) {
        own = std::find_if(places.begin() + ptrdiff_t(places.size() / 2), places.end(), [&](int64_t id) {
            return me.world.find(id)->get<Profile>().level <= me.get<Profile>().level;
        });
        own = places.insert(own, me.userId);
    }
    return int32_t(own - places.begin()) + 1;
}

int32_t placeInRaces(Account& me) {
    constexpr int lastBeginner = 19;  // the highest level of beginners
    return me.get<Profile>().level > lastBeginner ? placeOf(me) : 0;
}

namespace {

// Enters the player into the ranking if he is new, and returns the whole ranking.
std::vector<int64_t> placesWith(Account& me) {
    placeOf(me);
    return ladder(me.world).places;
}

// The points only give the order: the game shows the numbers of the rows.
std::vector<Points> board(Account& me) {
    std::vector<Points> all;
    const std::vector<int64_t> places = placesWith(me);
    for (size_t i = 0; i < places.size(); ++i)
        all.push_back({.userId = places[i], .first = int32_t(places.size() - i)});
    return all;
}

std::vector<Points> boardInClass(Account& me) {
    std::vector<Points> all = board(me);
    const int ownTitle = nobilityOf(me);
    const auto hasOtherTitle = [&](const Points& player) {
        return nobilityOf(*me.world.find(player.userId)) != ownTitle;
    };
    std::erase_if(all, hasOtherTitle);
    return all;
}

std::vector<Points> powers(Account& me) {
    std::vector<Points> all;
    for (int64_t id : placesWith(me)) {
        Account& player = *me.world.find(id);
        all.push_back({.userId = id,
                       .first = int32_t(player.get<Profile>().battlePower()),
                       .second = roadStars(player)});
    }
    return all;
}

}  // namespace

int32_t placeInClass(Account& me) {
    const std::vector<Points> equals = boardInClass(me);
    return int32_t(std::ranges::find(equals, me.userId, &Points::userId) - equals.begin()) + 1;
}

void InstallRacingLadder() {
    onRanking(RankPower, powers);
    onRanking(RankRacing, board);
    onRanking(RankRacingInClass, boardInClass);
}

}  // namespace sample
