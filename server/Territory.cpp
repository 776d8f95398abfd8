// The clubs' war for territory. Four clubs begin in the corners of a valley; the others take a fort now and
// then, and what the player's line-ups meet is fought out within a minute.
#include <algorithm>
#include <cstring>
#include <set>

#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/UnseenFight.h"

namespace sample {

namespace {

constexpr double Second = 1'000, Minute = 60 * Second;
constexpr int Lineups = 3, March = 10, Camps = 4, APage = 10;
constexpr double FightFor = 50 * Second;
enum Phase : uint8_t { Waits, Enrols, Closed, Fights };
constexpr double lasts[] = {5 * Minute, 10 * Minute, Minute, 60 * Minute};

struct Holding {
    int32_t holder = 0, attacker = 0;
    double began = 0;    // of the fight; 0: there is none
    int64_t userId = 0;  // whose line-up attacks; neighbours have one each
    uint8_t lineup = 0;
};
struct War {  // in World::commons()
    Phase phase = Closed;
    double ends = 0, nextMove = 0;
    std::map<int32_t, Holding> forts;
    std::map<int32_t, int32_t> rally;  // by club
    std::map<int32_t, int32_t> won;    // points of all wars
    uint16_t enrolled[3] = {2, 3, 1};
    int32_t turn = 0;
    auto fields() { return std::tie(phase, ends, nextMove, forts, rally, won, enrolled, turn); }
};
struct Army {  // a player's
    int32_t war = 0;
    TerritoryLineup lineups[Lineups] = {};
    double arrives[Lineups] = {};
    uint16_t reward = 0;
    uint32_t score = 0;
    bool isThere = false;  // on the map
};

struct Fallen {  // a player's heroes, in this round of the war
    int32_t round = 0;
    std::vector<uint8_t> heroes;
    auto fields() { return std::tie(round, heroes); }
};

War& war(World& world) { return world.commons().get<War>(); }
std::vector<Club>& clubs(World& world) { return world.commons().get<Clubs>().all; }

// His own club stands in the first corner, the next three in the others.
std::vector<Club*> fighters(Account& me) {
    std::vector<Club*> found;
    if (Club* own = clubOf(me)) found.push_back(own);
    for (Club& club : clubs(me.world))
        if (!club.find(me.userId) && found.size() < Camps) found.push_back(&club);
    return found;
}

bool leads(Account& me, Club& club) {
    const ClubMember* member = club.find(me.userId);
    return member && (member->job == JobLeader || member->job == JobVice);
}

template <class Record>
Record reply(Account& me, Number<Record> id = {}) {
    auto m = blank<Record>(id);
    if constexpr (requires { m.userId; }) m.userId = me.userId;
    return m;
}
void refuse(Account& me, uint16_t id, uint8_t result, uint8_t first = 0, uint8_t second = 0) {
    auto m = reply<TerritoryAnswer>(me, id);
    m.result = result;
    m.first = first;
    m.second = second;
    me.send(m);
}

const TerritoryFortInfo* rowOf(int fort) { return tables().GetTerritoryFortInfo(uint16_t(fort)); }
bool areLinked(int a, int b) {
    const TerritoryFortInfo* row = rowOf(a);
    return row && std::ranges::count(row->links, b, &TerritoryFortLinkInfo::FortId);
}

bool stands(const TerritoryLineup& lineup, int32_t fort) {
    return lineup.count && !lineup.moveTime && lineup.fort == fort;
}

// The war has three rounds, and with the next one everybody is well again.
std::vector<uint8_t>& fallenOf(Account& me) {
    constexpr int rounds = 3;
    const War& now = war(me.world);
    const double left = std::max(now.ends - sample::now(), 0.);
    const int32_t round = now.turn * rounds + int32_t((lasts[Fights] - left) * rounds / lasts[Fights]);
    Fallen& fallen = me.get<Fallen>();
    if (std::exchange(fallen.round, round) != round) fallen.heroes.clear();
    return fallen.heroes;
}

TerritoryFort stateOf(int32_t id, const Holding& fort) {
    return {uint8_t(id), fort.began > 0, {}, uint32_t(fort.attacker), uint32_t(fort.holder)};
}
void tellFort(Account& me, int32_t id) {
    auto m = reply<MSG_RESP_TERRITORY_UPDATE_FORT>(me);
    m.fort = stateOf(id, war(me.world).forts[id]);
    me.send(m);
}
void tellLineup(Account& me, int index) {
    auto m = reply<MSG_RESP_TERRITORY_UPDATE_LINEUP>(me);
    m.lineup = me.get<Army>().lineups[index];
    m.pets.index = uint8_t(index);
    me.send(m);
}

int32_t pointsOf(World& world, int32_t club) {
    int32_t sum = 0;
    for (const auto& [id, fort] : war(world).forts)
        if (const TerritoryFortInfo* row = rowOf(id); row && fort.holder == club) sum += row->Point;
    return sum;
}

TerritoryConsortiaRanker rankerOf(World& world, const Club& club, int32_t score) {
    const auto isHeld = [&](const auto& place) {
        const TerritoryFortInfo* row = rowOf(place.first);
        return row && row->Point && place.second.holder == club.id;  // camps count for nobody
    };
    TerritoryConsortiaRanker row{uint32_t(club.id),
                                 {},
                                 uint32_t(club.battlePower(world)),
                                 uint32_t(std::ranges::count_if(war(world).forts, isHeld)),
                                 uint32_t(score),
                                 club.banner};
    setText(row.name, club.name);
    return row;
}
TerritoryConsortiaRanker inThisWar(World& world, const Club& club) {
    return rankerOf(world, club, pointsOf(world, club.id));
}

// --- The timetable

void sendTime(Account& me, const MSG_REQUEST_TERRITORY&) {  // 3200
    const War& now = war(me.world);
    auto m = reply<MSG_RESP_TERRITORY_TIME>(me);
    m.seconds = uint32_t(secondsUntil(now.ends));
    m.phase = now.phase;
    m.reward = me.get<Army>().reward;
    std::copy(std::begin(now.enrolled), std::end(now.enrolled), m.enrolled);
    me.send(m);
}

void enrol(Account& me, const MSG_REQUEST_TERRITORY_ENROLL& request) {  // 3202
    enum : uint8_t { done, tooLate, notAllowed };
    Club* club = clubOf(me);
    if (!club || !leads(me, *club)) return refuse(me, 3203, notAllowed);
    if (war(me.world).phase != Enrols || request.slot < 1 || request.slot > 3)
        return refuse(me, 3203, tooLate);
    ++war(me.world).enrolled[request.slot - 1];
    refuse(me, 3203, done);
}

void payReward(Account& me, const MSG_REQUEST_TERRITORY&) {  // 3222
    const uint16_t count = std::exchange(me.get<Army>().reward, uint16_t(0));
    if (count) put(me, tables().territoryRankingItem(), count);
    refuse(me, 3223, !count);
}

void sendGuilds(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3218
    std::vector<TerritoryConsortiaRanker> all;
    for (const Club& club : clubs(me.world))
        all.push_back(rankerOf(me.world, club, war(me.world).won[club.id]));
    std::ranges::stable_sort(all, std::greater{}, [](const auto& r) { return uint32_t(r.score); });
    auto m = reply<MSG_RESP_TERRITORY_CONSORTIA_RANK>(me);
    m.page = request.third;
    m.total = uint16_t(all.size());
    for (size_t i = size_t(m.page) * APage, row = 0; i < all.size() && row < APage; ++i, ++row)
        m.guilds[row] = all[i];
    me.send(m);
}

void sendBattleRanks(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3220
    auto m = reply<MSG_RESP_TERRITORY_BATTLEFIELD_RANK>(me);
    m.head.length = 712;
    for (const Club* club : fighters(me)) m.guilds[m.count++] = inThisWar(me.world, *club);
    m.page = request.third;
    if (const Club* club = me.world.commons().get<Clubs>().find(int32_t(request.guildId))) {
        m.total = uint16_t(club->members.size());
        for (size_t i = size_t(m.page) * APage, row = 0; i < club->members.size() && row < APage;
             ++i, ++row) {
            Account& member = *me.world.find(club->members[i].userId);
            setText(m.members[row].name, member.get<Profile>().name);
            m.members[row].battlePower = int32_t(member.get<Profile>().battlePower());
            m.members[row].score = int32_t(member.get<Army>().score);
        }
    }
    me.send(m);
}

// --- The map

void enter(Account& me, const MSG_REQUEST_TERRITORY_ENTER&) {  // 3204
    const War& now = war(me.world);
    const auto guilds = fighters(me);
    auto m = reply<MSG_RESP_TERRITORY_ENTER>(me);
    m.result = now.phase != Fights || !clubOf(me);
    m.map = uint8_t(1 + now.turn % 2);
    m.rally = clubOf(me) ? uint8_t(war(me.world).rally[clubOf(me)->id]) : uint8_t(0);
    for (const Club* club : guilds) {
        TerritoryConsortia& guild = m.guilds[m.guildCount];
        guild.guildId = uint32_t(club->id);
        setText(guild.name, club->name);
        guild.camp = ++m.guildCount;
    }
    for (const auto& [id, fort] : now.forts)
        if (m.fortCount < std::size(m.forts)) m.forts[m.fortCount++] = stateOf(id, fort);
    me.send(m);
    if (m.result) return;
    Army& army = me.get<Army>();
    if (std::exchange(army.war, now.turn) != now.turn)
        for (TerritoryLineup& lineup : army.lineups) lineup = {};
    army.isThere = true;
    auto lineups = reply<MSG_RESP_TERRITORY_LINEUP>(me);
    for (int i = 0; i < Lineups; ++i) {
        army.lineups[i].index = uint8_t(i);
        lineups.lineups[lineups.count++] = army.lineups[i];
    }
    for (uint8_t hero : fallenOf(me))
        if (lineups.deadCount < std::size(lineups.dead)) lineups.dead[lineups.deadCount++] = hero;
    me.send(lineups);
    me.send(reply<MSG_RESP_TERRITORY_LINEUP_PETINFO>(me));
}

void leave(Account& me, const MSG_REQUEST_TERRITORY&) { me.get<Army>().isThere = false; }  // 3207

void setLineup(Account& me, const MSG_REQUEST_TERRITORY_SET_LINEUP& request) {  // 3208, 3237
    enum : uint8_t { done, failed = 1, fights = 8 };
    auto m = reply<MSG_RESP_TERRITORY_SET_LINEUP>(me);
    m.index = request.index;
    if (request.index >= Lineups || !clubOf(me)) return;
    TerritoryLineup& lineup = me.get<Army>().lineups[request.index];
    const Holding& there = war(me.world).forts[lineup.fort];
    if (there.began > 0) m.result = fights;
    for (const TerritoryLineupHero& place : Message::entries(request.heroes, request.count))
        if (const Hero* hero = me.get<Heroes>().find(place.hero);
            hero && !std::ranges::count(fallenOf(me), hero->id)) {
            m.heroes[m.count] = place;
            m.heroes[m.count++].kind = hero->kind;
        }
    if (!m.count) m.result = failed;
    if (!m.result) {
        if (!lineup.fort) lineup.fort = 1;
        lineup.count = m.count;
        std::copy(std::begin(m.heroes), std::end(m.heroes), lineup.heroes);
    }
    me.send(m);
}

void move(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3210
    enum : uint8_t { goes, isOld = 5 };
    const int index = request.first, target = request.second;
    if (index >= Lineups) return;
    Army& army = me.get<Army>();
    TerritoryLineup& lineup = army.lineups[index];
    if (!lineup.count || lineup.moveTime || !areLinked(lineup.fort, target))
        return refuse(me, 3211, isOld, uint8_t(index), uint8_t(target));
    lineup.target = uint8_t(target);
    lineup.moveTime = March;
    army.arrives[index] = now() + seconds(March);
    refuse(me, 3211, goes, uint8_t(index), uint8_t(target));
}

void gather(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3214
    Club* club = clubOf(me);
    if (!club || !leads(me, *club)) return refuse(me, 3215, 1, request.first);
    war(me.world).rally[club->id] = request.first;
    refuse(me, 3215, 0, request.first);
}

void scout(Account& me, const MSG_REQUEST_TERRITORY&) {  // 3232
    auto m = reply<MSG_RESP_TERRITORY_FORTINFO>(me);
    const Army& army = me.get<Army>();
    for (const auto& [id, fort] : war(me.world).forts) {
        int own = 0;
        for (const TerritoryLineup& lineup : army.lineups) own += stands(lineup, id);
        const TerritoryFortInfo* row = rowOf(id);
        m.forts[m.count++] = {uint8_t(id), uint8_t(fort.began > 0 ? 1 : 0),
                              uint8_t(fort.began > 0 || !own ? (row ? row->Capacity / 3 : 0) : own)};
    }
    m.head.length = uint16_t(18 + 3 * m.count);
    me.send(m);
}

// --- Who fights

using Fighters = std::vector<std::pair<const Hero*, uint8_t>>;  // and on which square
Fighters fightersOf(Account& player, int index) {
    Fighters found;
    Heroes& heroes = player.get<Heroes>();
    if (!isNeighbour(player.userId)) {
        const TerritoryLineup& lineup = player.get<Army>().lineups[index];
        for (const TerritoryLineupHero& place : Message::entries(lineup.heroes, lineup.count))
            if (const Hero* hero = heroes.find(place.hero)) found.emplace_back(hero, place.cell);
        return found;
    }
    constexpr size_t most = 3;
    for (const Hero& hero : heroes.crew) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        if (kind && !kind->UnFight && found.size() < most)
            found.emplace_back(&hero, uint8_t(found.size() + 1));
    }
    return found;
}

// Of the player's line-ups at a fort that others attack; none: its guards do.
int defenderOf(Account& me, int32_t id, const Holding& fort) {
    const Club* club = clubOf(me);
    for (int i = 0; i < Lineups; ++i)
        if (club && fort.holder == club->id && stands(me.get<Army>().lineups[i], id)) return i;
    return -1;
}

// --- Battles to watch

// With what he has learned and wears.
TerritoryBattleVideoEx::HeroEntry entryOf(Account& owner, const Fighters::value_type& fighter) {
    const auto& [hero, square] = fighter;
    const HeroSpec spec = specOf(owner, *hero);
    TerritoryBattleVideoEx::HeroEntry entry{};
    entry.heroId = hero->id;
    entry.staticId = hero->kind;
    entry.level = uint8_t(spec.level);
    entry.skillLevel = 1;
    entry.talentId = spec.talent;
    entry.posys = spec.posys;
    entry.posyLevel = spec.posyLevel;
    entry.position = square;
    entry.fateLevel = spec.fateLevel;
    entry.protectorLevel = spec.protectorLevel;
    entry.peakLevel = spec.peakLevel;
    entry.soulArms = spec.soulArms;
    return entry;
}

TerritoryBattleVideoEx battleAt(Account& me, int32_t id, const Holding& fort) {
    TerritoryBattleVideoEx video{};
    video.number = 1;
    video.seed = uint32_t(int64_t(fort.began)) + uint32_t(id);
    video.attackersLeft = video.defendersLeft = 1;  // those who fight are counted
    if (Account* attacker = me.world.find(fort.userId)) {
        setText(video.attackerName, attacker->get<Profile>().name);
        for (const auto& fighter : fightersOf(*attacker, fort.lineup))
            video.attackers[video.attackerCount++] = entryOf(*attacker, fighter);
    }
    if (const int own = defenderOf(me, id, fort); own >= 0) {
        setText(video.defenderName, me.get<Profile>().name);
        for (const auto& fighter : fightersOf(me, own)) {
            const auto entry = entryOf(me, fighter);
            const size_t at = sizeof entry * video.defenderCount++;  // the end of the last one is cut off
            std::memcpy(video.defenders + at, &entry, std::min(sizeof entry, sizeof video.defenders - at));
        }
    } else if (const TerritoryFortInfo* row = rowOf(id)) {
        video.lineup = uint8_t(std::max(row->NpcLineup, 1));
    }
    return video;
}

void watch(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3124
    const int id = request.first;
    const Holding& fort = war(me.world).forts[id];
    auto m = reply<MSG_RESP_TERRITORY_WATCHEX>(me);
    m.fort = uint8_t(id);
    m.attacker = uint32_t(fort.attacker);
    m.defender = uint32_t(fort.holder);
    m.last = 1;
    m.count = fort.began > 0 && !request.third;
    if (m.count) m.video = battleAt(me, id, fort);
    me.send(m);
}

// --- Time

void beginFight(Account& me, int index) {
    Army& army = me.get<Army>();
    const int id = army.lineups[index].fort;
    Holding& fort = war(me.world).forts[id];
    fort.began = now();
    fort.attacker = clubOf(me)->id;
    fort.userId = me.userId;
    fort.lineup = uint8_t(index);
}

// It goes as those who watch have seen it. The line-up that loses goes home.
void endFight(Account& me, int32_t id, Holding& fort) {
    enum : uint8_t { lost = 0, won = 1, fell = 9 };
    constexpr int ground = 16;
    Army& army = me.get<Army>();
    const TerritoryFortInfo* row = rowOf(id);
    const TerritoryBattleVideoEx video = battleAt(me, id, fort);
    const auto side = [&video](bool attack) {
        return [&video, attack](const SceneStage& stage) { return territoryFighters(video, attack, stage); };
    };
    const bool taken = UnseenFight{.mode = StateTerritoryWatch,
                                   .map = ground,
                                   .seed = video.seed,
                                   .seconds = tables().GetTerritoryConfig()->MaxBattleTime,
                                   .attackers = side(true),
                                   .defenders = side(false)}
                           .play() > 0;
    const int defender = defenderOf(me, id, fort);
    const bool attacks = fort.userId == me.userId;
    const int own = attacks ? fort.lineup : defender;
    if (taken) fort.holder = fort.attacker;
    if (taken && attacks) army.score += uint32_t(row ? row->Point : 0);
    fort.began = 0;
    fort.attacker = 0;
    const bool wins = taken == attacks;
    if (own >= 0 && !wins) {
        for (const auto& [hero, square] : fightersOf(me, own)) fallenOf(me).push_back(hero->id);
        army.lineups[own].count = army.lineups[own].fort = 0;
    }
    tellFort(me, id);
    if (own < 0) return;
    tellLineup(me, own);
    refuse(me, 3234, uint8_t(own), wins ? won : lost, wins ? 0 : fell);
}

void march(Account& me) {
    Army& army = me.get<Army>();
    War& now = war(me.world);
    for (int i = 0; i < Lineups; ++i) {
        TerritoryLineup& lineup = army.lineups[i];
        if (!lineup.moveTime || sample::now() < army.arrives[i]) continue;
        lineup.fort = std::exchange(lineup.target, uint8_t(0));
        lineup.moveTime = 0;
        const Holding& fort = now.forts[lineup.fort];
        if (fort.holder != clubOf(me)->id && fort.began <= 0) beginFight(me, i);
        tellFort(me, lineup.fort);
        tellLineup(me, i);
    }
    for (auto& [id, fort] : now.forts)
        if (fort.began > 0 && sample::now() >= fort.began + FightFor) endFight(me, id, fort);
}

// The others take what nobody holds, one after the other. Every third time somebody comes for what is ours.
void expand(Account& me) {
    War& now = war(me.world);
    if (sample::now() < now.nextMove) return;
    now.nextMove = sample::now() + 90 * Second;
    const auto guilds = fighters(me);
    if (guilds.size() < 2) return;
    const auto turn = size_t(now.nextMove / (90 * Second));
    const int32_t own = guilds[0]->id, expands = guilds[1 + turn % (guilds.size() - 1)]->id;
    const bool comesForOurs = turn % 3 == 0;
    for (auto& [id, fort] : now.forts) {
        const TerritoryFortInfo* row = rowOf(id);
        const bool wanted = comesForOurs ? fort.holder == own && row && row->Point : !fort.holder;
        if (!wanted || fort.began > 0) continue;
        const auto beside = std::ranges::find_if(now.forts, [&, id = id](const auto& other) {
            const int32_t holder = other.second.holder;
            return (comesForOurs ? holder && holder != own : holder == expands) && areLinked(other.first, id);
        });
        if (beside == now.forts.end()) continue;
        const Club* club = me.world.commons().get<Clubs>().find(beside->second.holder);
        if (!comesForOurs)
            fort.holder = expands;
        else if (club)
            fort = {own, club->id, sample::now(), club->members[turn % club->members.size()].userId, 0};
        return tellFort(me, id);
    }
}

void beginWar(Account& me) {
    War& now = war(me.world);
    ++now.turn;
    now.forts.clear();
    now.rally.clear();
    now.nextMove = sample::now() + Minute;
    for (const auto& [id, row] : tables().territoryForts()) now.forts[row->Id] = {};
    int32_t camp = 0;
    for (const Club* club : fighters(me)) now.forts[++camp].holder = club->id;
    // The club's first forts stand open.
    for (const TerritoryFortLinkInfo& link : rowOf(1)->links)
        now.forts[link.FortId].holder = now.forts[1].holder;
}

void endWar(Account& me) {
    War& now = war(me.world);
    const auto guilds = fighters(me);
    auto m = reply<MSG_RESP_TERRITORY_RESULT>(me);
    for (const Club* club : guilds) m.guilds[m.count++] = inThisWar(me.world, *club);
    Army& army = me.get<Army>();
    army.reward = uint16_t(1 + pointsOf(me.world, guilds[0]->id) / 100);
    for (const Club* club : guilds) now.won[club->id] += pointsOf(me.world, club->id);
    std::vector<GuildSeason*> seasons;
    for (Club& club : clubs(me.world)) {
        club.season.territoryScore = now.won[club.id];
        seasons.push_back(&club.season);
    }
    std::ranges::stable_sort(seasons, std::greater{}, [](const auto* s) { return s->territoryScore; });
    for (size_t i = 0; i < seasons.size(); ++i)
        seasons[i]->territoryRank = seasons[i]->territoryScore ? uint8_t(i + 1) : uint8_t(0);
    if (std::exchange(army.isThere, false)) me.send(m);
}

void work(Account& me) {
    if (!clubOf(me) || tables().territoryForts().empty()) return;
    War& now = war(me.world);
    if (sample::now() >= now.ends) {
        if (now.phase == Fights) endWar(me);
        now.phase = Phase((now.phase + 1) % 4);
        now.ends = sample::now() + lasts[now.phase];
        if (now.phase == Fights) beginWar(me);
    }
    if (now.phase != Fights) return;
    march(me);
    expand(me);
}

}  // namespace

void InstallTerritory() {
    on(3200, sendTime);
    on(enrol);
    on(enter);
    on(3207, leave);
    on(3208, setLineup);
    on(3210, move);
    on(
        3212, +[](Account& me, const MSG_REQUEST_TERRITORY& request) {
            if (request.first < Lineups) tellLineup(me, request.first);
        });
    on(3214, gather);
    on(3218, sendGuilds);
    on(3220, sendBattleRanks);
    on(3222, payReward);
    on(3124, watch);
    on(3232, scout);
    for (uint16_t heard : {3123, 3237})
        on(
            heard, +[](Account&, const MsgHead&) {});
    // Whoever comes home stands in his town, wherever his game was stopped.
    whileAway([](Account& me) { me.get<Army>().isThere = false; });
    eachStep(work);
}

}  // namespace sample
