// The points, rankings and prizes of the war for territory, and how it ends.
#include <algorithm>
#include <functional>
#include <tuple>
#include <utility>
#include <vector>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"
#include "server/TerritoryWar.h"

namespace sample {

namespace {

// The result of the last war.
struct LastWar {  // in World::sharedData()
    int32_t turn = 0;
    MSG_RESP_TERRITORY_RESULT result{};
    auto fields() { return std::tie(turn, result); }
};
struct WarKnown {
    int32_t turn = 0;          // the last war that `sendWarResult` has handled
    bool isLoggingIn = false;  // the result is sent after his login
};

// --- Points

int32_t pointsInThisWar(World& world, int32_t club) {
    int32_t sum = 0;
    for (const auto& [id, fort] : war(world).forts)
        if (const TerritoryFortInfo* row = rowOf(id); row && fort.holder == club) sum += row->Point;
    return sum;
}

// The guild's entry in `War::won`. If it has none yet, it begins with the points of the season.
int32_t& pointsOfAllWars(World& world, const Club& club) {
    return war(world).won.try_emplace(club.id, club.season.territoryScore).first->second;
}

// Returns a guild's row in a ranking by `score`.
TerritoryConsortiaRanker rankerOf(World& world, const Club& club, int32_t score) {
    int forts = 0;  // how many forts the guild holds, besides its camp
    for (const auto& [id, fort] : war(world).forts)
        if (fort.holder == club.id && !isCamp(id)) ++forts;
    TerritoryConsortiaRanker row{.guildId = uint32_t(club.id),
                                 .battlePower = uint32_t(club.battlePower(world)),
                                 .forts = uint32_t(forts),
                                 .score = uint32_t(score),
                                 .banner = club.banner};
    setText(row.name, club.name);
    return row;
}
TerritoryConsortiaRanker rankerInThisWar(World& world, const Club& club) {
    return rankerOf(world, club, pointsInThisWar(world, club.id));
}

// --- Rankings and rewards for players

void sendGuilds(Account& me, const MSG_REQUEST_TERRITORY_RANK& request) {  // message 3218
    std::vector<TerritoryConsortiaRanker> all;
    for (const Club& club : clubs(me.world).all)
        all.push_back(rankerOf(me.world, club, pointsOfAllWars(me.world, club)));
    std::ranges::stable_sort(all, std::greater{}, [](const auto& row) { return uint32_t(row.score); });
    auto m = reply<MSG_RESP_TERRITORY_CONSORTIA_RANK>(me);
    m.page = request.page;
    m.total = uint16_t(all.size());
    std::ranges::copy(pageOf(all, m.page), m.guilds);
    me.send(m);
}

void sendBattleRanks(Account& me, const MSG_REQUEST_TERRITORY_RANK& request) {  // message 3220
    auto m = reply<MSG_RESP_TERRITORY_BATTLEFIELD_RANK>(me);
    m.head.length = TerritoryBattlefieldRankLength;
    for (const Club* club : fighters(me.world)) m.guilds[m.count++] = rankerInThisWar(me.world, *club);
    m.page = request.page;
    if (const Club* club = clubs(me.world).find(int32_t(request.guildId))) {
        m.total = uint16_t(club->members.size());
        size_t shown = 0;
        for (const ClubMember& entry : pageOf(club->members, m.page)) {
            Account& member = *me.world.find(entry.userId);
            auto& row = m.members[shown++];
            setText(row.name, member.get<Profile>().name);
            row.battlePower = int32_t(member.get<Profile>().battlePower());
            row.score = int32_t(armyOf(member).score);
        }
    }
    me.send(m);
}

void payReward(Account& me, const MSG_REQUEST_TERRITORY_REWARD&) {  // message 3222
    using Answer = MSG_RESP_TERRITORY_REWARD;
    const uint16_t count = std::exchange(armyOf(me).reward, uint16_t(0));
    if (count) put(me, tables().territoryRankingItem(), count);
    me.send(Answer{.result = count ? Answer::Given : Answer::Nothing});
}

// --- The end of a war. The guilds of `result` are sorted by place.

// Players who took part are rewarded by the place of their guild; its other members get one item.
void rewardPlayers(World& world, const MSG_RESP_TERRITORY_RESULT& result) {
    for (int place = 0; place < result.count; ++place)
        for (Account* player : world.players()) {
            Army& army = armyOf(*player);
            if (uint32_t(army.club) != result.guilds[place].guildId) continue;
            army.reward = uint16_t(army.reward + (army.tookPart ? result.count - place : 1));
            if (army.tookPart) earnPledges(*player, WarFought);
        }
}

// Reports the winner and each guild's own place in the chats of guilds with players.
void reportResult(World& world, const MSG_RESP_TERRITORY_RESULT& result) {
    MSG_RESP_CONSORTIACHATBRO news{};
    if (const Club* winner = clubs(world).find(int32_t(result.guilds[0].guildId)))
        ::setText(news.name, winner->name);  // the English name: `tellClub` translates it for each reader
    for (int place = 0; place < result.count; ++place) {
        const Club* club = clubs(world).find(int32_t(result.guilds[place].guildId));
        if (!club || !hasPlayers(*club)) continue;
        news.kind = WarOver;
        tellClub(world, *club, news);
        news.kind = WarPlace;
        news.amount = place;
        tellClub(world, *club, news);
    }
}

// Ranks the guilds by their points of all wars. Those without points get no rank.
void rankSeasons(World& world) {
    std::vector<GuildSeason*> seasons;
    for (Club& club : clubs(world).all) {
        club.season.territoryScore = pointsOfAllWars(world, club);
        seasons.push_back(&club.season);
    }
    std::ranges::stable_sort(seasons, std::greater{},
                             [](const GuildSeason* season) { return season->territoryScore; });
    for (size_t i = 0; i < seasons.size(); ++i)
        seasons[i]->territoryRank = seasons[i]->territoryScore ? uint8_t(i + 1) : uint8_t(0);
}

}  // namespace

void endWar(World& world) {
    const War& current = war(world);
    MSG_RESP_TERRITORY_RESULT m{};
    for (const Club* club : fighters(world)) {
        auto& row = m.guilds[m.count++] = rankerInThisWar(world, *club);
        ::setText(row.name, club->name);  // the English name: `sendWarResult` translates it for each reader
    }
    std::sort(m.guilds, m.guilds + m.count,
              [](const auto& a, const auto& b) { return a.rankKey() > b.rankKey(); });
    for (const Club* club : fighters(world))
        pointsOfAllWars(world, *club) += pointsInThisWar(world, club->id);
    rewardPlayers(world, m);
    reportResult(world, m);
    rankSeasons(world);
    // Puts the guilds in the same order as on the map: the players' games choose the colours of flags by it.
    std::ranges::sort(m.guilds, m.guilds + m.count, {}, [&](const auto& row) {
        return std::ranges::find(current.clubs, int32_t(row.guildId));
    });
    world.sharedData().get<LastWar>() = {.turn = current.turn, .result = m};
}

void sendWarResult(Account& me) {
    const LastWar& last = me.world.sharedData().get<LastWar>();
    WarKnown& known = me.get<WarKnown>();
    const Club* club = clubOf(me);
    if (!club || !me.online || known.isLoggingIn || known.turn == last.turn) return;
    known.turn = last.turn;
    MSG_RESP_TERRITORY_RESULT m = last.result;
    m.userId = me.userId;
    const LanguageScope his(me.language);
    for (auto& row : m.guilds) row = translatedRecord(row);
    const auto isOwn = [=](const auto& row) { return int32_t(row.guildId) == club->id; };
    if (std::ranges::any_of(Message::entries(m.guilds, m.count), isOwn)) me.send(m);
    armyOf(me).isThere = false;
}

void InstallTerritoryRanks() {
    on(3218, sendGuilds);
    on(3220, sendBattleRanks);
    on(payReward);
    whileAway([](Account& me) { me.get<WarKnown>().isLoggingIn = true; });
    atLogin([](Account& me) { me.get<WarKnown>().isLoggingIn = false; });
}

}  // namespace sample
