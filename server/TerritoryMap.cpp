// The requests of players on the map of the guilds' war: to set and move their line-ups, and to choose where
// the guild gathers.
#include <algorithm>
#include <iterator>
#include <set>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"
#include "server/Heroes.h"
#include "server/TerritoryWar.h"

namespace sample {

namespace {

void sendOwnLineups(Account& me) {
    auto m = reply<MSG_RESP_TERRITORY_LINEUP>(me);
    for (const TerritoryLineup& lineup : armyOf(me).lineups) m.lineups[m.count++] = lineup;
    for (uint8_t hero : fallenOf(me))
        if (m.deadCount < std::size(m.dead)) m.dead[m.deadCount++] = hero;
    me.send(m);
    me.send(reply<MSG_RESP_TERRITORY_LINEUP_PETINFO>(me));
}

void enter(Account& me, const MSG_REQUEST_TERRITORY_ENTER&) {  // message 3204
    constexpr int maps = 2;
    War& current = war(me.world);
    const Club* own = fightsFor(me);
    auto m = reply<MSG_RESP_TERRITORY_ENTER>(me);
    m.result = current.phase == Fights && own ? m.Entered : m.Refused;
    m.map = uint8_t(1 + current.turn % maps);  // the maps take turns
    m.rally = own ? uint8_t(current.rally[own->id]) : uint8_t(0);
    for (const Club* club : fighters(me.world)) {
        TerritoryConsortia& guild = m.guilds[m.guildCount++];
        guild.guildId = uint32_t(club->id);
        setText(guild.name, club->name);
        guild.camp = uint8_t(campOf(current, club->id));
    }
    for (const auto& [id, fort] : current.forts)
        if (m.fortCount < std::size(m.forts)) m.forts[m.fortCount++] = stateOf(id, fort);
    me.send(m);
    if (m.result != m.Entered) return;
    armyOf(me).isThere = true;
    sendOwnLineups(me);
    showMemberLineups(me);
}

void leave(Account& me, const MSG_REQUEST_TERRITORY&) { armyOf(me).isThere = false; }  // message 3207

// Whether a line-up fights, or waits for its turn in another guild's fort. In its own guild's fort it is free
// to leave while another line-up defends it, and in an unowned fort while other guilds fight for it.
bool isFighting(Account& me, const TerritoryLineup& lineup) {
    if (!lineup.count || lineup.moveTime) return false;
    const Fort& fort = fortAt(me.world, lineup.fort);
    const int32_t club = armyOf(me).club;
    const LineupId id{.userId = me.userId, .lineup = lineup.index};
    if (fort.holder == club) return fort.began > 0 && fort.defends == id;
    return fort.holder || (fort.began > 0 && fort.attacker == club);
}

// Puts the requested heroes into the answer `m`, except those that the player doesn't have, dead ones,
// members of a family that is already in one of his line-ups, and heroes on taken or invalid squares.
void placeHeroes(Account& me, const MSG_REQUEST_TERRITORY_SET_LINEUP& request,
                 MSG_RESP_TERRITORY_SET_LINEUP& m) {
    constexpr uint8_t squares = 9;
    std::set<int> families, takenSquares;
    for (const TerritoryLineup& lineup : armyOf(me).lineups)
        for (const TerritoryLineupHero& place : Message::entries(lineup.heroes, lineup.count))
            if (lineup.index != request.index) families.insert(familyOf(place.kind));
    for (const TerritoryLineupHero& place : Message::entries(request.heroes, request.count)) {
        const bool exists = place.cell >= 1 && place.cell <= squares;
        if (std::ranges::count(fallenOf(me), place.hero) || !exists) continue;
        const bool isFree = takenSquares.insert(place.cell).second;
        const Hero* hero = isFree ? heroForTeam(me, place.hero, families) : nullptr;
        if (!hero) continue;
        TerritoryLineupHero& placed = m.heroes[m.count++];
        placed = place;
        placed.kind = hero->kind;
    }
}

void setLineup(Account& me, const MSG_REQUEST_TERRITORY_SET_LINEUP& request) {  // message 3208
    auto m = reply<MSG_RESP_TERRITORY_SET_LINEUP>(me);
    m.index = request.index;
    Army& army = armyOf(me);
    if (request.index >= Lineups || !army.club) return;
    TerritoryLineup& lineup = army.lineups[request.index];
    placeHeroes(me, request, m);
    if (isFighting(me, lineup)) m.result = m.IsFighting;
    if (!m.count) m.result = m.Refused;
    if (m.result != m.Saved) return me.send(m);
    if (!lineup.fort) lineup.fort = uint8_t(campOf(war(me.world), army.club));
    lineup.count = m.count;
    std::ranges::copy(m.heroes, lineup.heroes);
    army.tookPart = true;
    me.send(m);
    sendLineupToMembers(me, request.index);
}

// Whether a line-up may enter a fort. It may if its own guild holds the fort. Otherwise the fort mustn't be a
// camp, and no other guild may be attacking it.
bool mayEnter(Account& me, int32_t id) {
    const Fort& fort = fortAt(me.world, id);
    const int32_t club = armyOf(me).club;
    if (fort.holder == club) return true;
    return !isCamp(id) && (fort.began <= 0 || fort.attacker == club);
}

void move(Account& me, const MSG_REQUEST_TERRITORY_MOVE& request) {  // message 3210
    using Answer = MSG_RESP_TERRITORY_MOVE;
    const int index = request.lineup, target = request.fort;
    if (index >= Lineups) return;
    Army& army = armyOf(me);
    TerritoryLineup& lineup = army.lineups[index];
    // A player who has watched the battle to its end can march on, even if others still watch it.
    if (isFighting(me, lineup)) endSeenFight(me.world, lineup.fort);
    const bool isFree = lineup.count && !lineup.moveTime && !isFighting(me, lineup);
    if (!isFree || !areLinked(lineup.fort, target) || !mayEnter(me, target))
        return me.send(Answer{.result = Answer::Outdated, .lineup = request.lineup, .fort = request.fort});
    lineup.target = uint8_t(target);
    lineup.transit = request.transit > 0;
    lineup.moveTime = TerritoryRules::MarchSeconds;
    army.arrives[index] = now() + seconds(TerritoryRules::MarchSeconds);
    me.send(Answer{.result = Answer::Marches, .lineup = request.lineup, .fort = request.fort});
    sendLineupToMembers(me, index);
}

void updateLineup(Account& me, const MSG_REQUEST_TERRITORY_UPDATE_LINEUP& request) {  // message 3212
    if (request.lineup < Lineups) sendLineup(me, request.lineup);
}

// Sets the fort where the guild gathers, and sends it to all members who have the map open.
void gather(Account& me, const MSG_REQUEST_TERRITORY_FORT& request) {  // message 3214
    using Answer = MSG_RESP_TERRITORY_RALLY;
    Club* club = clubOf(me);
    if (!club || !isManager(club->find(me.userId)))
        return me.send(Answer{.result = Answer::NotAllowed, .fort = request.fort});
    war(me.world).rally[club->id] = request.fort;
    for (Account* player : me.world.players())
        if (const Army& army = armyOf(*player); army.isThere && army.club == club->id)
            player->send(Answer{.result = Answer::Called, .fort = request.fort});
}

// Sends how many line-ups are at each fort.
void scout(Account& me, const MSG_REQUEST_TERRITORY&) {  // message 3232
    constexpr int capacityPerTeam = 3;  // how much of a fort's capacity a team of guards takes
    auto m = reply<MSG_RESP_TERRITORY_FORTINFO>(me);
    for (const auto& [id, fort] : war(me.world).forts) {
        const TerritoryFortInfo* row = rowOf(id);
        const size_t attackers = lineupsAt(me.world, id, fort.attacker).size(),
                     holders = lineupsAt(me.world, id, fort.holder).size(),
                     guards = row ? size_t(row->Capacity / capacityPerTeam) : 0;
        // A simulated attacker has no line-up on the map, but is counted as one line-up.
        m.forts[m.count++] = {.fort = uint8_t(id),
                              .attackers = uint8_t(fort.began > 0 ? std::max<size_t>(attackers, 1) : 0),
                              .holders = uint8_t(holders ? holders : guards)};
    }
    me.send(m, m.forts, m.count);
}

}  // namespace

void InstallTerritoryMap() {
    on(enter);
    on(3207, leave);
    on(3208, setLineup);
    on(move);
    on(updateLineup);
    on(3214, gather);
    on(3232, scout);
    // Reports that need no answer: a video hasn't arrived, or heroes have other pets now.
    for (uint16_t report : {3123, 3237}) on(report, [](Account&) {});
    // After a login the player is in his town, wherever his last game ended.
    whileAway([](Account& me) { armyOf(me).isThere = false; });
}

}  // namespace sample
