// The state of the war for territory, and the messages about forts and line-ups.
#include "server/TerritoryWar.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Classes/Data/StaticDB.h"

namespace sample {

// The forts in which guilds begin, in the order of `War::clubs`. The second camp is opposite the first.
constexpr int32_t Camps[] = {1, 4, 2, 3};
static_assert(std::size(Camps) == MostGuilds);

War& war(World& world) { return world.sharedData().get<War>(); }

bool hasPlayers(const Club& club) {
    return std::ranges::any_of(club.members, [](const ClubMember& m) { return !isSimulated(m.userId); });
}

std::vector<const Club*> fighters(World& world) {
    std::vector<const Club*> found;
    for (int32_t id : war(world).clubs)
        if (const Club* club = clubs(world).find(id)) found.push_back(club);
    return found;
}

int32_t campOf(const War& war, int32_t club) {
    return Camps[std::ranges::find(war.clubs, club) - war.clubs.begin()];
}

const Club* fightsFor(Account& player) {
    const Club* club = clubOf(player);
    return club && std::ranges::count(war(player.world).clubs, club->id) ? club : nullptr;
}

Army& armyOf(Account& player) {
    Army& army = player.get<Army>();
    const Club* club = fightsFor(player);
    const int32_t turn = war(player.world).turn, clubId = club ? club->id : 0;
    if (army.war != turn || army.club != clubId) army = {.war = turn, .club = clubId, .reward = army.reward};
    for (int i = 0; i < Lineups; ++i) army.lineups[i].index = uint8_t(i);
    return army;
}

std::vector<uint8_t>& fallenOf(Account& me) {
    using TerritoryRules::Rounds;
    const War& current = war(me.world);
    const double left = std::max(current.ends - now(), 0.);
    const int32_t roundOfWar = int32_t((WarLasts - left) * Rounds / WarLasts);
    const int32_t round = current.turn * Rounds + roundOfWar;
    Fallen& fallen = me.get<Fallen>();
    if (fallen.round != round) fallen.heroes.clear();
    fallen.round = round;
    return fallen.heroes;
}

const TerritoryFortInfo* rowOf(int fort) { return tables().GetTerritoryFortInfo(uint16_t(fort)); }

bool isCamp(int fort) {
    const TerritoryFortInfo* row = rowOf(fort);
    return !row || !row->Point;  // holding a camp gives no points
}

bool areLinked(int a, int b) {
    const TerritoryFortInfo* row = rowOf(a);
    return row && std::ranges::count(row->links, b, &TerritoryFortLinkInfo::FortId);
}

const Fort& fortAt(World& world, int32_t id) {
    static const Fort unknown;
    const auto fort = war(world).forts.find(id);
    return fort == war(world).forts.end() ? unknown : fort->second;
}

std::vector<LineupId> lineupsAt(World& world, int32_t fort, int32_t club) {
    std::vector<LineupId> found;
    for (Account* player : world.players()) {
        const Army& army = armyOf(*player);
        if (!club || army.club != club) continue;
        for (const TerritoryLineup& lineup : army.lineups)
            if (lineup.count && !lineup.moveTime && lineup.fort == fort)
                found.push_back({.userId = player->userId, .lineup = lineup.index});
    }
    return found;
}

// --- Messages to the games

TerritoryFort stateOf(int32_t id, const Fort& fort) {
    return {.fort = uint8_t(id),
            .isFought = fort.began > 0,
            .attacker = uint32_t(fort.attacker),
            .holder = uint32_t(fort.holder)};
}

void sendFort(World& world, int32_t id, const Fort& fort) {
    MSG_RESP_TERRITORY_UPDATE_FORT m{};
    m.fort = stateOf(id, fort);
    for (Account* player : world.players())
        if (armyOf(*player).isThere) player->send(m);
}

void giveFort(World& world, int32_t id, Fort& fort, int32_t club) {
    const int32_t before = std::exchange(fort.holder, club);
    const TerritoryFortInfo* row = rowOf(id);
    if (!row || before == club) return;
    MSG_RESP_CONSORTIACHATBRO news{};
    news.amount = std::max(row->NpcLineup - 1, 0);  // the size of the fort: larger ones have stronger guards
    const auto report = [&](int32_t guild, TerritoryNews kind) {
        const Club* reader = clubs(world).find(guild);
        if (!reader || !hasPlayers(*reader)) return;
        news.kind = kind;
        tellClub(world, *reader, news);
    };
    report(before, FortLost);
    report(club, FortTaken);
}

static MSG_RESP_TERRITORY_UPDATE_LINEUP lineupOf(Account& player, int index) {
    auto m = reply<MSG_RESP_TERRITORY_UPDATE_LINEUP>(player);
    m.lineup = armyOf(player).lineups[index];
    m.pets.index = uint8_t(index);
    return m;
}

void sendLineup(Account& me, int index) {
    me.send(lineupOf(me, index));
    sendLineupToMembers(me, index);
}

void sendLineupToMembers(Account& me, int index) {
    for (Account* player : me.world.players())
        if (const Army& army = armyOf(*player); player != &me && army.isThere && army.club == armyOf(me).club)
            player->send(lineupOf(me, index));
}

void showMemberLineups(Account& me) {
    for (Account* player : me.world.players()) {
        const Army& army = armyOf(*player);
        if (player == &me || army.club != armyOf(me).club) continue;
        for (int i = 0; i < Lineups; ++i)
            if (army.lineups[i].count) me.send(lineupOf(*player, i));
    }
}

}  // namespace sample
