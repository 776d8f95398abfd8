// The clubs' war for territory. Four clubs begin in the corners of a valley; the others take a fort now and
// then, and what a line-up meets is fought out within a minute. There is one war for all: each step brings it
// on for everybody, whoever's step it is, and who is on the map hears of it.
#include <algorithm>
#include <cstring>
#include <tuple>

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
constexpr int Lineups = 3, March = 10, APage = 10;
constexpr double FightFor = 50 * Second;
// Where the clubs begin, those with players first: the second one opposite.
constexpr int32_t Camps[] = {1, 4, 2, 3};
enum Phase : uint8_t { Waits, Enrols, Closed, Fights };
constexpr double lasts[] = {5 * Minute, 10 * Minute, Minute, 60 * Minute};

struct Troop {           // somebody's line-up
    int64_t userId = 0;  // 0: nobody's
    uint8_t lineup = 0;  // neighbours have one each
    auto fields() { return std::tie(userId, lineup); }
};
struct Fort {
    int32_t holder = 0, attacker = 0;  // clubs
    double began = 0;                  // of the fight; 0: there is none
    uint16_t fights = 0;               // until now
    Troop attacks, defends;            // where nobody's defends, the fort's guards do
    auto fields() { return std::tie(holder, attacker, began, fights, attacks, defends); }
};
struct War {  // in World::commons()
    Phase phase = Closed;
    double ends = 0, nextMove = 0;
    std::vector<int32_t> clubs;  // who fight it, in the order of their camps
    std::map<int32_t, Fort> forts;
    std::map<int32_t, int32_t> rally;     // by club
    std::map<int32_t, int32_t> won;       // points of all wars
    std::map<int32_t, uint8_t> enrolled;  // for which hour
    int32_t turn = 0;
    auto fields() { return std::tie(phase, ends, nextMove, clubs, forts, rally, won, enrolled, turn); }
};
struct Army {  // a player's
    int32_t war = 0, club = 0;
    TerritoryLineup lineups[Lineups] = {};
    double arrives[Lineups] = {};
    uint32_t score = 0;
    uint16_t reward = 0;
    bool isThere = false;  // on the map
    bool tookPart = false;  // has sent somebody
    auto fields() { return std::tie(war, club, lineups, arrives, score, reward, isThere, tookPart); }
};

struct Fallen {  // a player's heroes, in this round of the war
    int32_t round = 0;
    std::vector<uint8_t> heroes;
    auto fields() { return std::tie(round, heroes); }
};

War& war(World& world) { return world.commons().get<War>(); }
std::vector<Club>& clubs(World& world) { return world.commons().get<Clubs>().all; }

bool hasPlayers(const Club& club) {
    return std::ranges::any_of(club.members, [](const ClubMember& m) { return !isNeighbour(m.userId); });
}

std::vector<const Club*> fighters(World& world) {
    std::vector<const Club*> found;
    for (int32_t id : war(world).clubs)
        if (const Club* club = world.commons().get<Clubs>().find(id)) found.push_back(club);
    return found;
}
int32_t campOf(const War& war, int32_t club) {
    return Camps[std::ranges::find(war.clubs, club) - war.clubs.begin()];
}
// Null while his club doesn't take part.
const Club* fightsFor(Account& player) {
    const Club* club = clubOf(player);
    return club && std::ranges::count(war(player.world).clubs, club->id) ? club : nullptr;
}

// With another war, or for another club, everybody begins anew.
Army& armyOf(Account& player) {
    Army& army = player.get<Army>();
    const Club* club = fightsFor(player);
    const int32_t turn = war(player.world).turn, id = club ? club->id : 0;
    if (army.war != turn || army.club != id) army = {.war = turn, .club = id, .reward = army.reward};
    for (int i = 0; i < Lineups; ++i) army.lineups[i].index = uint8_t(i);
    return army;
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

// The players' line-ups that stand there for this club.
std::vector<Troop> troopsAt(World& world, int32_t fort, int32_t club) {
    std::vector<Troop> found;
    for (Account* player : world.players()) {
        const Army& army = armyOf(*player);
        for (const TerritoryLineup& lineup : army.lineups)
            if (club && army.club == club && lineup.count && !lineup.moveTime && lineup.fort == fort)
                found.push_back({player->userId, lineup.index});
    }
    return found;
}

// Or waits for its turn in the fort of another club. Where two others fight for nobody's, it may go on.
bool isFighting(World& world, const Army& army, const TerritoryLineup& lineup) {
    if (!lineup.count || lineup.moveTime) return false;
    const Fort& fort = war(world).forts[lineup.fort];
    if (fort.holder && fort.holder != army.club) return true;
    return fort.began > 0 && (fort.holder == army.club || fort.attacker == army.club);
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

TerritoryFort stateOf(int32_t id, const Fort& fort) {
    return {uint8_t(id), fort.began > 0, {}, uint32_t(fort.attacker), uint32_t(fort.holder)};
}
void tellFort(World& world, int32_t id) {
    MSG_RESP_TERRITORY_UPDATE_FORT m{};
    m.fort = stateOf(id, war(world).forts[id]);
    for (Account* player : world.players())
        if (armyOf(*player).isThere) player->send(m);
}
void tellLineup(Account& me, int index) {
    auto m = reply<MSG_RESP_TERRITORY_UPDATE_LINEUP>(me);
    m.lineup = armyOf(me).lineups[index];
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

// Who isn't in this war waits for the next one.
void sendTime(Account& me) {
    const War& now = war(me.world);
    const bool waits = now.phase == Fights && !fightsFor(me);
    auto m = reply<MSG_RESP_TERRITORY_TIME>(me);
    m.seconds = uint32_t(secondsUntil(now.ends + (waits ? lasts[Waits] : 0)));
    m.phase = waits ? Waits : now.phase;
    m.reward = armyOf(me).reward;
    constexpr uint16_t fromOtherValleys[] = {2, 3, 1};
    std::ranges::copy(fromOtherValleys, m.enrolled);
    for (const auto& [club, hour] : now.enrolled) ++m.enrolled[hour - 1];
    me.send(m);
}

void enrol(Account& me, const MSG_REQUEST_TERRITORY_ENROLL& request) {  // 3202
    enum : uint8_t { done, tooLate, notAllowed };
    Club* club = clubOf(me);
    if (!club || !leads(me, *club)) return refuse(me, 3203, notAllowed);
    if (war(me.world).phase != Enrols || request.slot < 1 || request.slot > 3)
        return refuse(me, 3203, tooLate);
    war(me.world).enrolled[club->id] = request.slot;
    for (Account* player : me.world.players())
        if (clubOf(*player) == club) refuse(*player, 3203, done);
}

void payReward(Account& me, const MSG_REQUEST_TERRITORY&) {  // 3222
    const uint16_t count = std::exchange(armyOf(me).reward, uint16_t(0));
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
    for (const Club* club : fighters(me.world)) m.guilds[m.count++] = inThisWar(me.world, *club);
    m.page = request.third;
    if (const Club* club = me.world.commons().get<Clubs>().find(int32_t(request.guildId))) {
        m.total = uint16_t(club->members.size());
        for (size_t i = size_t(m.page) * APage, row = 0; i < club->members.size() && row < APage;
             ++i, ++row) {
            Account& member = *me.world.find(club->members[i].userId);
            setText(m.members[row].name, member.get<Profile>().name);
            m.members[row].battlePower = int32_t(member.get<Profile>().battlePower());
            m.members[row].score = int32_t(armyOf(member).score);
        }
    }
    me.send(m);
}

// --- The map

void enter(Account& me, const MSG_REQUEST_TERRITORY_ENTER&) {  // 3204
    const War& now = war(me.world);
    const Club* own = fightsFor(me);
    auto m = reply<MSG_RESP_TERRITORY_ENTER>(me);
    m.result = now.phase != Fights || !own;
    m.map = uint8_t(1 + now.turn % 2);
    m.rally = own ? uint8_t(war(me.world).rally[own->id]) : uint8_t(0);
    for (const Club* club : fighters(me.world)) {
        TerritoryConsortia& guild = m.guilds[m.guildCount++];
        guild.guildId = uint32_t(club->id);
        setText(guild.name, club->name);
        guild.camp = uint8_t(campOf(now, club->id));
    }
    for (const auto& [id, fort] : now.forts)
        if (m.fortCount < std::size(m.forts)) m.forts[m.fortCount++] = stateOf(id, fort);
    me.send(m);
    if (m.result) return;
    Army& army = armyOf(me);
    army.isThere = true;
    auto lineups = reply<MSG_RESP_TERRITORY_LINEUP>(me);
    for (const TerritoryLineup& lineup : army.lineups) lineups.lineups[lineups.count++] = lineup;
    for (uint8_t hero : fallenOf(me))
        if (lineups.deadCount < std::size(lineups.dead)) lineups.dead[lineups.deadCount++] = hero;
    me.send(lineups);
    me.send(reply<MSG_RESP_TERRITORY_LINEUP_PETINFO>(me));
}

void leave(Account& me, const MSG_REQUEST_TERRITORY&) { armyOf(me).isThere = false; }  // 3207

void setLineup(Account& me, const MSG_REQUEST_TERRITORY_SET_LINEUP& request) {  // 3208, 3237
    enum : uint8_t { done, failed = 1, fights = 8 };
    auto m = reply<MSG_RESP_TERRITORY_SET_LINEUP>(me);
    m.index = request.index;
    Army& army = armyOf(me);
    if (request.index >= Lineups || !army.club) return;
    TerritoryLineup& lineup = army.lineups[request.index];
    if (isFighting(me.world, army, lineup)) m.result = fights;
    for (const TerritoryLineupHero& place : Message::entries(request.heroes, request.count))
        if (const Hero* hero = me.get<Heroes>().find(place.hero);
            hero && !std::ranges::count(fallenOf(me), hero->id)) {
            m.heroes[m.count] = place;
            m.heroes[m.count++].kind = hero->kind;
        }
    if (!m.count) m.result = failed;
    if (!m.result) {
        if (!lineup.fort) lineup.fort = uint8_t(campOf(war(me.world), army.club));
        lineup.count = m.count;
        std::copy(std::begin(m.heroes), std::end(m.heroes), lineup.heroes);
        army.tookPart = true;
    }
    me.send(m);
}

// Camps stay with their clubs, and where two clubs fight already there is no room for a third one.
bool mayEnter(const Army& army, int32_t id, const Fort& fort) {
    if (fort.holder == army.club) return true;
    const TerritoryFortInfo* row = rowOf(id);
    return row && row->Point && (fort.began <= 0 || fort.attacker == army.club);
}

void move(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3210
    enum : uint8_t { goes, isOld = 5 };
    const int index = request.first, target = request.second;
    if (index >= Lineups) return;
    Army& army = armyOf(me);
    TerritoryLineup& lineup = army.lineups[index];
    if (!lineup.count || lineup.moveTime || !areLinked(lineup.fort, target) ||
        isFighting(me.world, army, lineup) || !mayEnter(army, target, war(me.world).forts[target]))
        return refuse(me, 3211, isOld, uint8_t(index), uint8_t(target));
    lineup.target = uint8_t(target);
    lineup.moveTime = March;
    army.arrives[index] = now() + seconds(March);
    refuse(me, 3211, goes, uint8_t(index), uint8_t(target));
}

// All of the club see where it gathers.
void gather(Account& me, const MSG_REQUEST_TERRITORY& request) {  // 3214
    Club* club = clubOf(me);
    if (!club || !leads(me, *club)) return refuse(me, 3215, 1, request.first);
    war(me.world).rally[club->id] = request.first;
    for (Account* player : me.world.players())
        if (const Army& army = armyOf(*player); army.isThere && army.club == club->id)
            refuse(*player, 3215, 0, request.first);
}

void scout(Account& me, const MSG_REQUEST_TERRITORY&) {  // 3232
    auto m = reply<MSG_RESP_TERRITORY_FORTINFO>(me);
    for (const auto& [id, fort] : war(me.world).forts) {
        const TerritoryFortInfo* row = rowOf(id);
        const size_t attack = troopsAt(me.world, id, fort.attacker).size(),
                     hold = troopsAt(me.world, id, fort.holder).size(),
                     guards = row ? size_t(row->Capacity / 3) : 0;
        m.forts[m.count++] = {uint8_t(id), uint8_t(fort.began > 0 ? std::max<size_t>(attack, 1) : 0),
                              uint8_t(hold ? hold : guards)};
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
        const TerritoryLineup& lineup = armyOf(player).lineups[index];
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

TerritoryBattleVideoEx battleAt(World& world, int32_t id, const Fort& fort) {
    TerritoryBattleVideoEx video{};
    video.number = fort.fights;
    video.seed = uint32_t(int64_t(fort.began)) + uint32_t(id);
    // Those who fight are counted.
    const auto left = [&](int32_t club) {
        return uint8_t(std::max<size_t>(troopsAt(world, id, club).size(), 1));
    };
    video.attackersLeft = left(fort.attacker);
    video.defendersLeft = left(fort.holder);
    if (Account* attacker = world.find(fort.attacks.userId)) {
        setText(video.attackerName, attacker->get<Profile>().name);
        for (const auto& fighter : fightersOf(*attacker, fort.attacks.lineup))
            video.attackers[video.attackerCount++] = entryOf(*attacker, fighter);
    }
    if (Account* defender = world.find(fort.defends.userId)) {
        setText(video.defenderName, defender->get<Profile>().name);
        for (const auto& fighter : fightersOf(*defender, fort.defends.lineup)) {
            const auto entry = entryOf(*defender, fighter);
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
    const Fort& fort = war(me.world).forts[id];
    auto m = reply<MSG_RESP_TERRITORY_WATCHEX>(me);
    m.fort = uint8_t(id);
    m.attacker = uint32_t(fort.attacker);
    m.defender = uint32_t(fort.holder);
    m.last = 1;
    m.count = fort.began > 0 && fort.fights > request.third;
    if (m.count) m.video = battleAt(me.world, id, fort);
    me.send(m);
}

// --- Time

void beginFight(World& world, int32_t id, int32_t club, Troop attacks) {
    Fort& fort = war(world).forts[id];
    const auto defenders = troopsAt(world, id, fort.holder);
    fort.began = now();
    fort.attacker = club;
    ++fort.fights;
    fort.attacks = attacks;
    fort.defends = defenders.empty() ? Troop() : defenders.front();
}

// Whoever has come to a fort of others fights for it, one line-up after the other.
void fightOn(World& world, int32_t id) {
    for (int32_t club : war(world).clubs) {
        const Fort& fort = war(world).forts[id];
        if (fort.began > 0 || fort.holder == club) continue;
        if (const auto troops = troopsAt(world, id, club); !troops.empty())
            beginFight(world, id, club, troops.front());
    }
}

// Who has lost: his heroes are down until the next round.
void goHome(World& world, Troop troop) {
    if (!troop.userId || isNeighbour(troop.userId)) return;
    Account& player = *world.find(troop.userId);
    for (const auto& [hero, square] : fightersOf(player, troop.lineup)) fallenOf(player).push_back(hero->id);
    armyOf(player).lineups[troop.lineup] = {.index = troop.lineup};
}

void report(World& world, Troop troop, bool won) {
    enum : uint8_t { fell = 9 };
    Account* player = isNeighbour(troop.userId) ? nullptr : world.find(troop.userId);
    if (!player || !fightsFor(*player)) return;
    tellLineup(*player, troop.lineup);
    refuse(*player, 3234, troop.lineup, won, won ? 0 : fell);
}

// It goes as those who watch have seen it. The fort falls with the last who defends it.
void endFight(World& world, int32_t id, Fort& fort) {
    constexpr int ground = 16;
    const TerritoryBattleVideoEx video = battleAt(world, id, fort);
    const auto side = [&video](bool attack) {
        return [&video, attack](const SceneStage& stage) { return territoryFighters(video, attack, stage); };
    };
    const bool won = UnseenFight{.mode = StateTerritoryWatch,
                                 .map = ground,
                                 .seed = video.seed,
                                 .seconds = tables().GetTerritoryConfig()->MaxBattleTime,
                                 .attackers = side(true),
                                 .defenders = side(false)}
                         .play() > 0;
    const Fort fought = fort;
    fort.began = 0;
    fort.attacker = 0;
    goHome(world, won ? fought.defends : fought.attacks);
    if (won && troopsAt(world, id, fort.holder).empty()) {
        fort.holder = fought.attacker;
        if (const TerritoryFortInfo* row = rowOf(id); row && !isNeighbour(fought.attacks.userId))
            armyOf(*world.find(fought.attacks.userId)).score += uint32_t(row->Point);
    }
    fightOn(world, id);
    tellFort(world, id);
    report(world, fought.defends, !won);
    report(world, fought.attacks, won);
}

void march(World& world) {
    for (Account* player : world.players()) {
        Army& army = armyOf(*player);
        for (TerritoryLineup& lineup : army.lineups) {
            if (!lineup.moveTime || now() < army.arrives[lineup.index]) continue;
            lineup.fort = std::exchange(lineup.target, uint8_t(0));
            lineup.moveTime = 0;
            fightOn(world, lineup.fort);
            tellFort(world, lineup.fort);
            tellLineup(*player, lineup.index);
        }
    }
    for (auto& [id, fort] : war(world).forts)
        if (fort.began > 0 && now() >= fort.began + FightFor) endFight(world, id, fort);
}

// Clubs without players take what nobody holds, one after the other. Every third time one of them comes for
// what players hold.
void expand(World& world) {
    War& now = war(world);
    if (sample::now() < now.nextMove) return;
    now.nextMove = sample::now() + 90 * Second;
    std::vector<const Club*> others = fighters(world);
    std::erase_if(others, [](const Club* club) { return hasPlayers(*club); });
    if (others.empty()) return;
    const auto turn = size_t(now.nextMove / (90 * Second));
    const bool comesForOurs = turn % 3 == 0;
    const Club* expands = others[(turn - turn / 3) % others.size()];
    for (auto& [id, fort] : now.forts) {
        const TerritoryFortInfo* row = rowOf(id);
        const bool isOurs = fort.holder && !std::ranges::count(others, fort.holder, &Club::id);
        if (!row || !row->Point || fort.began > 0 || (comesForOurs ? !isOurs : fort.holder != 0)) continue;
        const auto comes = std::ranges::find_if(others, [&, id = id](const Club* club) {
            return (comesForOurs || club == expands) &&
                   std::ranges::any_of(now.forts, [&](const auto& other) {
                       return other.second.holder == club->id && areLinked(other.first, id);
                   });
        });
        if (comes == others.end()) continue;
        const Club& club = **comes;
        if (comesForOurs)
            beginFight(world, id, club.id, {club.members[turn % club.members.size()].userId, 0});
        else
            fort.holder = club.id;
        return tellFort(world, id);
    }
}

// Who has enrolled comes first, then whoever has players, then the others.
void beginWar(World& world) {
    War& now = war(world);
    ++now.turn;
    now.nextMove = sample::now() + Minute;
    std::vector<const Club*> all;
    for (const Club& club : clubs(world)) all.push_back(&club);
    std::ranges::stable_sort(all, std::greater{}, [&](const Club* club) {
        return std::pair(now.enrolled.contains(club->id), hasPlayers(*club));
    });
    all.resize(std::min(all.size(), std::size(Camps)));
    now.clubs.clear();
    now.forts.clear();
    now.rally.clear();
    now.enrolled.clear();
    for (const auto& [id, row] : tables().territoryForts()) now.forts[row->Id] = {};
    for (const Club* club : all) {
        now.clubs.push_back(club->id);
        const int32_t camp = campOf(now, club->id);
        now.forts[camp].holder = club->id;
        if (!hasPlayers(*club)) continue;
        // A player's first forts stand open.
        for (const TerritoryFortLinkInfo& link : rowOf(camp)->links)
            if (int32_t& holder = now.forts[link.FortId].holder; !holder) holder = club->id;
    }
}

// The club's place pays whoever has sent somebody.
void endWar(World& world) {
    War& now = war(world);
    MSG_RESP_TERRITORY_RESULT m{};
    for (const Club* club : fighters(world)) m.guilds[m.count++] = inThisWar(world, *club);
    std::sort(m.guilds, m.guilds + m.count, [](const auto& a, const auto& b) {
        const auto worth = [](const auto& r) { return std::tuple(+r.forts, +r.score, +r.battlePower); };
        return worth(a) > worth(b);
    });
    for (int place = 0; place < m.count; ++place) {
        now.won[int32_t(m.guilds[place].guildId)] += int32_t(m.guilds[place].score);
        for (Account* player : world.players())
            if (Army& army = armyOf(*player); army.tookPart && uint32_t(army.club) == m.guilds[place].guildId)
                army.reward = uint16_t(army.reward + m.count - place);
    }
    std::vector<GuildSeason*> seasons;
    for (Club& club : clubs(world)) {
        club.season.territoryScore = now.won[club.id];
        seasons.push_back(&club.season);
    }
    std::ranges::stable_sort(seasons, std::greater{}, [](const auto* s) { return s->territoryScore; });
    for (size_t i = 0; i < seasons.size(); ++i)
        seasons[i]->territoryRank = seasons[i]->territoryScore ? uint8_t(i + 1) : uint8_t(0);
    for (Account* player : world.players()) {
        m.userId = player->userId;
        if (std::exchange(armyOf(*player).isThere, false)) player->send(m);
    }
}

// The first war waits for the first player who is in a club.
void work(Account& me) {
    if (!clubOf(me) || tables().territoryForts().empty()) return;
    World& world = me.world;
    War& now = war(world);
    if (sample::now() >= now.ends) {
        if (now.phase == Fights) endWar(world);
        now.phase = Phase((now.phase + 1) % 4);
        now.ends = sample::now() + lasts[now.phase];
        if (now.phase == Fights) beginWar(world);
        for (Account* player : world.players())
            if (clubOf(*player)) sendTime(*player);
    }
    if (now.phase != Fights) return;
    march(world);
    expand(world);
}

}  // namespace

void InstallTerritory() {
    on(
        3200, +[](Account& me, const MSG_REQUEST_TERRITORY&) { sendTime(me); });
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
    whileAway([](Account& me) { armyOf(me).isThere = false; });
    eachStep(work);
}

}  // namespace sample
