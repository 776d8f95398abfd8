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

// The forts in which guilds begin. Guilds with players are first in the order; the second camp is opposite
// the first.
constexpr int32_t Camps[] = {1, 4, 2, 3};
constexpr double WarLasts = ms(Hour), Pause = ms(5 * Minute), LastMinute = ms(Minute);
constexpr int Slots = 3;

// The result of the last war, for members who were offline at its end.
struct LastWar {  // in World::sharedData()
    int32_t turn = 0;
    MSG_RESP_TERRITORY_RESULT result{};
    auto fields() { return std::tie(turn, result); }
};
struct WarKnown {
    int32_t turn = 0;        // the last war whose result the player has got
    bool comesHome = false;  // during his login: the result is sent after it
};

int32_t pointsOf(World& world, int32_t club) {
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
// The guild's points of all wars, including those from before `War::won` was saved.
int32_t& wonBy(World& world, const Club& club) {
    return war(world).won.try_emplace(club.id, club.season.territoryScore).first->second;
}
TerritoryConsortiaRanker inThisWar(World& world, const Club& club) {
    return rankerOf(world, club, pointsOf(world, club.id));
}

// --- The timetable

double nextBeginOf(int slot, double after) {
    const ConsortiaTerritorySchedule* row = tables().GetTerritorySchedule(uint16_t(slot));
    const double begins = std::floor(after / ms(Day)) * ms(Day) + (row ? ms(row->StartTime * Hour) : 0);
    return begins > after ? begins : begins + ms(Day);
}
double nextBegin(double after) {
    double next = nextBeginOf(1, after);
    for (int slot = 2; slot <= Slots; ++slot) next = std::min(next, nextBeginOf(slot, after));
    return next;
}
// The slot of the timetable that begins at this time; 0: none.
int slotAt(double begin) {
    for (int slot = 1; slot <= Slots; ++slot)
        if (nextBeginOf(slot, begin - 1) == begin) return slot;
    return 0;
}

bool isRunning(int slot) { return nextBeginOf(slot, now() - WarLasts) <= now(); }

// Sends the phase of the war, and the seconds to the next one. A guild that isn't in this war waits for the
// next one, and an enrolled guild for the war that it has chosen.
void sendTime(Account& me) {
    const War& current = war(me.world);
    const Club* club = clubOf(me);
    const auto enrolled = club ? current.enrolled.find(club->id) : current.enrolled.end();
    const bool isElsewhere = current.phase == Fights && !fightsFor(me),
               isEnrolled = enrolled != current.enrolled.end() && (current.phase != Fights || isElsewhere);
    auto m = reply<MSG_RESP_TERRITORY_TIME>(me);
    m.seconds = uint32_t(secondsUntil(isEnrolled    ? nextBeginOf(enrolled->second, now())
                                      : isElsewhere ? current.ends + Pause
                                                    : current.ends));
    m.phase = isEnrolled ? Closed : isElsewhere ? Waits : current.phase;
    m.reward = armyOf(me).reward;
    constexpr uint16_t fromOtherValleys[] = {2, 3, 1};  // guilds that enrolled there, for each slot
    static_assert(std::size(fromOtherValleys) == Slots && std::size(m.enrolled) == Slots);
    std::ranges::copy(fromOtherValleys, m.enrolled);
    for (const auto& [guild, slot] : current.enrolled) ++m.enrolled[slot - 1];
    me.send(m);
}

void enrol(Account& me, const MSG_REQUEST_TERRITORY_ENROLL& request) {  // message 3202
    using Answer = MSG_RESP_TERRITORY_ENROLL;
    Club* club = clubOf(me);
    if (!club || !isManager(club->find(me.userId))) return me.send(Answer{.result = Answer::NotAllowed});
    if (war(me.world).phase != Enrols || request.slot < 1 || request.slot > Slots || isRunning(request.slot))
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
        all.push_back(rankerOf(me.world, club, wonBy(me.world, club)));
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
    for (const Club* club : fighters(me.world)) m.guilds[m.count++] = inThisWar(me.world, *club);
    m.page = request.page;
    if (const Club* club = clubs(me.world).find(int32_t(request.guildId))) {
        m.total = uint16_t(club->members.size());
        for (auto* row = m.members; const ClubMember& one : pageOf(club->members, m.page)) {
            Account& member = *me.world.find(one.userId);
            setText(row->name, member.get<Profile>().name);
            row->battlePower = int32_t(member.get<Profile>().battlePower());
            row++->score = int32_t(armyOf(member).score);
        }
    }
    me.send(m);
}

// Whether a guild can take part in a war. An enrolled guild can at the hour that it has chosen. Others can if
// a simulated player leads them, or if it is the first war, since they couldn't enrol before it.
bool comesAlong(const War& war, Club& club, int slot) {
    const auto chosen = war.enrolled.find(club.id);
    if (chosen != war.enrolled.end()) return chosen->second == slot;
    return war.turn == 1 || isSimulated(club.leader()->userId);
}

// Starts a war of four guilds at most: first those that have enrolled for this hour, then others with
// players, then the rest.
void beginWar(World& world, int slot) {
    War& current = war(world);
    ++current.turn;
    current.nextMove = now() + ms(Minute);
    std::vector<const Club*> all;
    for (Club& club : clubs(world).all)
        if (comesAlong(current, club, slot)) all.push_back(&club);
    std::ranges::stable_sort(all, std::greater{}, [&](const Club* club) {
        return std::pair(current.enrolled.contains(club->id), hasPlayers(*club));
    });
    all.resize(std::min(all.size(), std::size(Camps)));
    current.clubs.clear();
    current.forts.clear();
    current.rally.clear();
    std::erase_if(current.enrolled, [=](const auto& chosen) { return chosen.second == slot; });
    for (const auto& [id, row] : tables().territoryForts()) current.forts[row->Id] = {};
    for (const Club* club : all) {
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
        club.season.territoryScore = wonBy(world, club);
        seasons.push_back(&club.season);
    }
    std::ranges::stable_sort(seasons, std::greater{}, [](const auto* s) { return s->territoryScore; });
    for (size_t i = 0; i < seasons.size(); ++i)
        seasons[i]->territoryRank = seasons[i]->territoryScore ? uint8_t(i + 1) : uint8_t(0);
}

void endWar(World& world) {
    War& current = war(world);
    MSG_RESP_TERRITORY_RESULT m{};
    for (const Club* club : fighters(world)) m.guilds[m.count++] = inThisWar(world, *club);
    std::sort(m.guilds, m.guilds + m.count, [](const auto& a, const auto& b) {
        const auto worth = [](const auto& r) { return std::tuple(+r.forts, +r.score, +r.battlePower); };
        return worth(a) > worth(b);
    });
    for (const Club* club : fighters(world)) wonBy(world, *club) += pointsOf(world, club->id);
    rewardPlayers(world, m);
    reportResult(world, m);
    rankSeasons(world);
    // Games choose the flags by the order in the list: it has to be that of the camps.
    std::ranges::sort(m.guilds, m.guilds + m.count, {}, [&](const auto& row) {
        return std::ranges::find(current.clubs, int32_t(row.guildId));
    });
    world.sharedData().get<LastWar>() = {current.turn, m};
}

// Sends the player the result of the last war, once, if his guild has fought in it. If he is offline, he gets
// it after his next login.
void tellEnd(Account& me) {
    const LastWar& last = me.world.sharedData().get<LastWar>();
    WarKnown& known = me.get<WarKnown>();
    const Club* club = clubOf(me);
    if (!club || !me.online || known.comesHome || std::exchange(known.turn, last.turn) == last.turn) return;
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
void goOn(War& current, World& world) {
    const double was = current.ends > 0 ? current.ends : now();
    switch (current.phase) {
        case Fights:
            endWar(world);
            current.phase = Waits;
            current.ends = now() + Pause;
            break;
        case Waits:
            current.phase = Enrols;
            current.ends = nextBegin(was) - LastMinute;
            break;
        case Enrols:
            current.phase = Closed;
            current.ends = was + LastMinute;
            break;
        case Closed:
            current.phase = now() < was + WarLasts ? Fights : Enrols;
            current.ends = current.phase == Fights ? was + WarLasts : nextBegin(now()) - LastMinute;
            if (current.phase == Fights) beginWar(world, slotAt(was));
    }
}

void work(Account& me) {
    if (!clubOf(me) || tables().territoryForts().empty()) return;
    World& world = me.world;
    War& current = war(world);
    if (now() >= current.ends) {
        goOn(current, world);
        for (Account* player : world.players())
            if (clubOf(*player)) sendTime(*player), tellEnd(*player);
    }
    tellEnd(me);
    if (current.phase != Fights) return;
    march(world);
    expand(world);
}

}  // namespace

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

// The player's line-ups. They are reset for a new war, and when he fights for another guild.
Army& armyOf(Account& player) {
    Army& army = player.get<Army>();
    const Club* club = fightsFor(player);
    const int32_t turn = war(player.world).turn, id = club ? club->id : 0;
    if (army.war != turn || army.club != id) army = {.war = turn, .club = id, .reward = army.reward};
    for (int i = 0; i < Lineups; ++i) army.lineups[i].index = uint8_t(i);
    return army;
}

const TerritoryFortInfo* rowOf(int fort) { return tables().GetTerritoryFortInfo(uint16_t(fort)); }
const Fort& fortAt(World& world, int32_t id) {
    static const Fort nobodys;
    const auto fort = war(world).forts.find(id);
    return fort == war(world).forts.end() ? nobodys : fort->second;
}

bool areLinked(int a, int b) {
    const TerritoryFortInfo* row = rowOf(a);
    return row && std::ranges::count(row->links, b, &TerritoryFortLinkInfo::FortId);
}

std::vector<LineupId> lineupsAt(World& world, int32_t fort, int32_t club) {
    std::vector<LineupId> found;
    for (Account* player : world.players()) {
        const Army& army = armyOf(*player);
        for (const TerritoryLineup& lineup : army.lineups)
            if (club && army.club == club && lineup.count && !lineup.moveTime && lineup.fort == fort)
                found.push_back({player->userId, lineup.index});
    }
    return found;
}

// The player's heroes who have died in this round of the war. There are three rounds, and each revives all
// heroes.
std::vector<uint8_t>& fallenOf(Account& me) {
    constexpr int rounds = 3;
    const War& current = war(me.world);
    const double left = std::max(current.ends - now(), 0.);
    const int32_t round = current.turn * rounds + int32_t((WarLasts - left) * rounds / WarLasts);
    Fallen& fallen = me.get<Fallen>();
    if (std::exchange(fallen.round, round) != round) fallen.heroes.clear();
    return fallen.heroes;
}

TerritoryFort stateOf(int32_t id, const Fort& fort) {
    return {.fort = uint8_t(id),
            .isFought = fort.began > 0,
            .attacker = uint32_t(fort.attacker),
            .holder = uint32_t(fort.holder)};
}

void tellFort(World& world, int32_t id, const Fort& fort) {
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
    for (auto [kind, of] : {std::pair(FortLost, before), std::pair(FortTaken, club)})
        if (const Club* hears = clubs(world).find(of); hears && hasPlayers(*hears)) {
            news.kind = kind;
            tellClub(world, *hears, news);
        }
}

static MSG_RESP_TERRITORY_UPDATE_LINEUP lineupOf(Account& player, int index) {
    auto m = reply<MSG_RESP_TERRITORY_UPDATE_LINEUP>(player);
    m.lineup = armyOf(player).lineups[index];
    m.pets.index = uint8_t(index);
    return m;
}

void tellLineup(Account& me, int index) {
    me.send(lineupOf(me, index));
    sendLineupToMembers(me, index);
}

void sendLineupToMembers(Account& me, int index) {
    for (Account* player : me.world.players())
        if (const Army& army = armyOf(*player); player != &me && army.isThere && army.club == armyOf(me).club)
            player->send(lineupOf(me, index));
}

void showMemberLineups(Account& me) {
    for (Account* player : me.world.players())
        for (int i = 0; i < Lineups; ++i)
            if (const Army& army = armyOf(*player);
                player != &me && army.club == armyOf(me).club && army.lineups[i].count)
                me.send(lineupOf(*player, i));
}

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
    eachStep(work);
    whileAway([](Account& me) { me.get<WarKnown>().comesHome = true; });
    atLogin([](Account& me) { me.get<WarKnown>().comesHome = false; });
}

}  // namespace sample
