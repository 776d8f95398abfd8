// The war of the guilds for territory: its timetable, its participants and its prizes.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"
#include "server/TerritoryWar.h"

namespace sample {

namespace {

using TerritoryRules::WarsADay;
constexpr double Pause = ms(5 * Minute), LastMinute = ms(Minute);  // after a war, and before one

// The result of the last war.
struct LastWar {  // in World::sharedData()
    int32_t turn = 0;
    MSG_RESP_TERRITORY_RESULT result{};
    auto fields() { return std::tie(turn, result); }
};
struct WarKnown {
    int32_t turn = 0;          // the last war that `sendResult` has handled
    bool isLoggingIn = false;  // the result is sent after his login
};

int32_t pointsInThisWar(World& world, int32_t club) {
    int32_t sum = 0;
    for (const auto& [id, fort] : war(world).forts)
        if (const TerritoryFortInfo* row = rowOf(id); row && fort.holder == club) sum += row->Point;
    return sum;
}

TerritoryConsortiaRanker rankerOf(World& world, const Club& club, int32_t score) {
    const auto isHeld = [&](const auto& place) {
        const TerritoryFortInfo* row = rowOf(place.first);
        return row && row->Point && place.second.holder == club.id;  // camps don't count
    };
    TerritoryConsortiaRanker row{.guildId = uint32_t(club.id),
                                 .battlePower = uint32_t(club.battlePower(world)),
                                 .forts = uint32_t(std::ranges::count_if(war(world).forts, isHeld)),
                                 .score = uint32_t(score),
                                 .banner = club.banner};
    setText(row.name, club.name);
    return row;
}
// The guild's entry in `War::won`. If it has none yet, it begins with the points of the season.
int32_t& pointsOfAllWars(World& world, const Club& club) {
    return war(world).won.try_emplace(club.id, club.season.territoryScore).first->second;
}
TerritoryConsortiaRanker rankerInThisWar(World& world, const Club& club) {
    return rankerOf(world, club, pointsInThisWar(world, club.id));
}

// --- The timetable

// Returns when the war with this number in the timetable begins next. Its number, `slot`, is from 1 to
// `WarsADay`.
double nextBeginOf(int slot, double after) {
    const ConsortiaTerritorySchedule* row = tables().GetTerritorySchedule(uint16_t(slot));
    const double begins = std::floor(after / ms(Day)) * ms(Day) + (row ? ms(row->StartTime * Hour) : 0);
    return begins > after ? begins : begins + ms(Day);
}
double nextBegin(double after) {
    double next = nextBeginOf(1, after);
    for (int slot = 2; slot <= WarsADay; ++slot) next = std::min(next, nextBeginOf(slot, after));
    return next;
}
// Returns the number of the war that begins at this time; 0: none.
int slotAt(double begin) {
    for (int slot = 1; slot <= WarsADay; ++slot)
        if (nextBeginOf(slot, begin - 1) == begin) return slot;
    return 0;
}

bool isRunning(int slot) { return nextBeginOf(slot, now() - WarLasts) <= now(); }

// Sends the phase of the war, and the seconds to the next one. A guild that isn't in this war waits for the
// next one, and an enrolled guild for the war that it has chosen.
void sendTime(Account& me) {
    const War& current = war(me.world);
    const Club* club = clubOf(me);
    Phase phase = current.phase;
    double ends = current.ends;
    if (phase == Fights && !fightsFor(me)) {
        phase = Waits;
        ends += Pause;
    }
    const auto enrolled = club ? current.enrolled.find(club->id) : current.enrolled.end();
    if (phase != Fights && enrolled != current.enrolled.end()) {
        phase = Closed;
        ends = nextBeginOf(enrolled->second, now());
    }
    auto m = reply<MSG_RESP_TERRITORY_TIME>(me);
    m.phase = phase;
    m.seconds = uint32_t(secondsUntil(ends));
    m.reward = armyOf(me).reward;
    constexpr uint16_t fromOtherValleys[] = {2, 3, 1};  // guilds that enrolled there, for each war of the day
    static_assert(std::size(fromOtherValleys) == std::size(m.enrolled));
    std::ranges::copy(fromOtherValleys, m.enrolled);
    for (const auto& [guild, slot] : current.enrolled) ++m.enrolled[slot - 1];
    me.send(m);
}

void enrol(Account& me, const MSG_REQUEST_TERRITORY_ENROLL& request) {  // message 3202
    using Answer = MSG_RESP_TERRITORY_ENROLL;
    Club* club = clubOf(me);
    if (!club || !isManager(club->find(me.userId))) return me.send(Answer{.result = Answer::NotAllowed});
    const bool exists = request.slot >= 1 && request.slot <= WarsADay;
    if (war(me.world).phase != Enrols || !exists || isRunning(request.slot))
        return me.send(Answer{.result = Answer::TooLate});
    war(me.world).enrolled[club->id] = request.slot;
    for (Account* player : me.world.players())
        if (clubOf(*player) == club) player->send(Answer{.result = Answer::Enrolled}), sendTime(*player);
}

void payReward(Account& me, const MSG_REQUEST_TERRITORY_REWARD&) {  // message 3222
    using Answer = MSG_RESP_TERRITORY_REWARD;
    const uint16_t count = std::exchange(armyOf(me).reward, uint16_t(0));
    if (count) put(me, tables().territoryRankingItem(), count);
    me.send(Answer{.result = count ? Answer::Given : Answer::Nothing});
}

void sendGuilds(Account& me, const MSG_REQUEST_TERRITORY_RANK& request) {  // message 3218
    std::vector<TerritoryConsortiaRanker> all;
    for (const Club& club : clubs(me.world).all)
        all.push_back(rankerOf(me.world, club, pointsOfAllWars(me.world, club)));
    std::ranges::stable_sort(all, std::greater{}, [](const auto& r) { return uint32_t(r.score); });
    auto m = reply<MSG_RESP_TERRITORY_CONSORTIA_RANK>(me);
    m.page = request.page;
    m.total = uint16_t(all.size());
    std::ranges::copy(pageOf(all, m.page), m.guilds);
    me.send(m);
}

void sendBattleRanks(Account& me, const MSG_REQUEST_TERRITORY_RANK& request) {  // message 3220
    auto m = reply<MSG_RESP_TERRITORY_BATTLEFIELD_RANK>(me);
    constexpr uint16_t length = 712;  // bytes: the message ends within the last member's entry
    m.head.length = length;
    for (const Club* club : fighters(me.world)) m.guilds[m.count++] = rankerInThisWar(me.world, *club);
    m.page = request.page;
    if (const Club* club = clubs(me.world).find(int32_t(request.guildId))) {
        m.total = uint16_t(club->members.size());
        size_t shown = 0;
        for (const ClubMember& one : pageOf(club->members, m.page)) {
            Account& member = *me.world.find(one.userId);
            auto& row = m.members[shown++];
            setText(row.name, member.get<Profile>().name);
            row.battlePower = int32_t(member.get<Profile>().battlePower());
            row.score = int32_t(armyOf(member).score);
        }
    }
    me.send(m);
}

// Whether a guild can take part in a war. An enrolled guild can at the hour that it has chosen. Others can if
// a simulated player leads them, or if it is the first war, since they couldn't enrol before it.
bool canTakePart(const War& war, Club& club, int slot) {
    const auto chosen = war.enrolled.find(club.id);
    if (chosen != war.enrolled.end()) return chosen->second == slot;
    return war.turn == 1 || isSimulated(club.leader()->userId);
}

// Chooses the guilds for a war: first those that have enrolled for it, then others with players, then the
// rest.
std::vector<const Club*> chooseGuilds(World& world, int slot) {
    const War& current = war(world);
    std::vector<const Club*> all;
    for (Club& club : clubs(world).all)
        if (canTakePart(current, club, slot)) all.push_back(&club);
    std::ranges::stable_sort(all, std::greater{}, [&](const Club* club) {
        return std::pair(current.enrolled.contains(club->id), hasPlayers(*club));
    });
    all.resize(std::min(all.size(), MostGuilds));
    return all;
}

void beginWar(World& world, int slot) {
    War& current = war(world);
    ++current.turn;
    current.nextMove = now() + ms(Minute);
    const std::vector<const Club*> guilds = chooseGuilds(world, slot);
    current.clubs.clear();
    current.forts.clear();
    current.rally.clear();
    std::erase_if(current.enrolled, [=](const auto& chosen) { return chosen.second == slot; });
    for (const auto& [id, row] : tables().territoryForts()) current.forts[row->Id] = {};
    for (const Club* club : guilds) {
        current.clubs.push_back(club->id);
        const int32_t camp = campOf(current, club->id);
        current.forts[camp].holder = club->id;
        if (!hasPlayers(*club)) continue;
        // A guild with players also begins with the free forts next to its camp.
        for (const TerritoryFortLinkInfo& link : rowOf(camp)->links)
            if (int32_t& holder = current.forts[link.FortId].holder; !holder) holder = club->id;
    }
}

// Players who took part are rewarded by the place of their guild; its other members get one item. The guilds
// of `result` are sorted by place.
void rewardPlayers(World& world, const MSG_RESP_TERRITORY_RESULT& result) {
    for (int place = 0; place < result.count; ++place)
        for (Account* player : world.players())
            if (Army& army = armyOf(*player); uint32_t(army.club) == result.guilds[place].guildId) {
                army.reward = uint16_t(army.reward + (army.tookPart ? result.count - place : 1));
                if (army.tookPart) earnPledges(*player, WarFought);
            }
}

// Reports the winner and each guild's own place in the chats of guilds with players.
void reportResult(World& world, const MSG_RESP_TERRITORY_RESULT& result) {
    MSG_RESP_CONSORTIACHATBRO news{};
    if (const Club* winner = clubs(world).find(int32_t(result.guilds[0].guildId)))
        ::setText(news.name, winner->name);
    for (int place = 0; place < result.count; ++place)
        if (const Club* club = clubs(world).find(int32_t(result.guilds[place].guildId));
            club && hasPlayers(*club)) {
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
    std::ranges::stable_sort(seasons, std::greater{}, [](const auto* s) { return s->territoryScore; });
    for (size_t i = 0; i < seasons.size(); ++i)
        seasons[i]->territoryRank = seasons[i]->territoryScore ? uint8_t(i + 1) : uint8_t(0);
}

void endWar(World& world) {
    War& current = war(world);
    MSG_RESP_TERRITORY_RESULT m{};
    for (const Club* club : fighters(world)) m.guilds[m.count++] = rankerInThisWar(world, *club);
    std::sort(m.guilds, m.guilds + m.count, [](const auto& a, const auto& b) {
        const auto worth = [](const auto& r) { return std::tuple(+r.forts, +r.score, +r.battlePower); };
        return worth(a) > worth(b);
    });
    for (const Club* club : fighters(world))
        pointsOfAllWars(world, *club) += pointsInThisWar(world, club->id);
    rewardPlayers(world, m);
    reportResult(world, m);
    rankSeasons(world);
    // Puts the guilds in the same order as on the map: the players' games choose the colours of flags by it.
    std::ranges::sort(m.guilds, m.guilds + m.count, {}, [&](const auto& row) {
        return std::ranges::find(current.clubs, int32_t(row.guildId));
    });
    world.sharedData().get<LastWar>() = {current.turn, m};
}

// Sends the player the result of the last war, once, if his guild has fought in it. If he is offline, he gets
// it after his next login.
void sendResult(Account& me) {
    const LastWar& last = me.world.sharedData().get<LastWar>();
    WarKnown& known = me.get<WarKnown>();
    const Club* club = clubOf(me);
    if (!club || !me.online || known.isLoggingIn || std::exchange(known.turn, last.turn) == last.turn) return;
    MSG_RESP_TERRITORY_RESULT m = last.result;
    m.userId = me.userId;
    const auto guilds = Message::entries(m.guilds, m.count);
    const auto isOwn = [=](const auto& row) { return int32_t(row.guildId) == club->id; };
    if (std::ranges::any_of(guilds, isOwn)) me.send(m);
    armyOf(me).isThere = false;
}

// Starts the next phase. The first war begins as soon as a player is in a guild, later ones at the hours of
// the timetable. If no player was online during a war's hour, it isn't fought, and enrolled guilds fight on
// the next day.
void beginNextPhase(War& current, World& world) {
    const double ended = current.ends > 0 ? current.ends : now();
    switch (current.phase) {
        case Fights:
            endWar(world);
            current.phase = Waits;
            current.ends = now() + Pause;
            break;
        case Waits:
            current.phase = Enrols;
            current.ends = nextBegin(ended) - LastMinute;
            break;
        case Enrols:
            current.phase = Closed;
            current.ends = ended + LastMinute;
            break;
        case Closed:
            if (now() < ended + WarLasts) {
                current.phase = Fights;
                current.ends = ended + WarLasts;
                beginWar(world, slotAt(ended));
            } else {
                current.phase = Enrols;
                current.ends = nextBegin(now()) - LastMinute;
            }
            break;
    }
}

void advanceWar(Account& me) {
    if (!clubOf(me) || tables().territoryForts().empty()) return;
    World& world = me.world;
    War& current = war(world);
    if (now() >= current.ends) {
        beginNextPhase(current, world);
        for (Account* player : world.players())
            if (clubOf(*player)) sendTime(*player), sendResult(*player);
    }
    sendResult(me);
    if (current.phase != Fights) return;
    march(world);
    expand(world);
}

}  // namespace

void InstallTerritory() {
    deleteWithGuild(&War::rally);
    deleteWithGuild(&War::won);
    deleteWithGuild(&War::enrolled);
    on(
        3200, +[](Account& me, const MSG_REQUEST_TERRITORY&) { sendTime(me); });
    on(enrol);
    on(3218, sendGuilds);
    on(3220, sendBattleRanks);
    on(payReward);
    eachStep(advanceWar);
    whileAway([](Account& me) { me.get<WarKnown>().isLoggingIn = true; });
    atLogin([](Account& me) { me.get<WarKnown>().isLoggingIn = false; });
}

}  // namespace sample
