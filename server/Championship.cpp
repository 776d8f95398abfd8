// The heroes' championship: a season lasts a week, and the map changes with it. Opponents are simulated
// players. The server plays the whole match by the game's own rules before it sends the result.
#include <algorithm>
#include <numeric>
#include <set>
#include <span>

#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "server/BattlePower.h"
#include "server/Feature.h"
#include "server/TriesLeft.h"
#include "server/UnseenFight.h"

namespace sample {

namespace {

constexpr int Week = 7 * Day;
constexpr uint8_t Grounds[] = {16, 19};  // the maps, which take turns each week
constexpr double SearchSeconds = 4, ReportSeconds = 4;
constexpr int MatchSeconds = 180;  // the longest duration of a match
constexpr int Squares = 9;         // squares for heroes, on each side

int64_t week() { return engine::Time::calendar() / Week; }
uint8_t currentMap() { return Grounds[size_t(week()) % std::size(Grounds)]; }

// What players choose for a line-up, in the order of `BuyHero` to `BuyInscription`.
enum Kind { Heroes, Talents, Inscriptions };
static_assert(BuyInscription - BuyHero == Inscriptions);
using Purchases = std::array<uint8_t, Inscriptions + 1>;  // by `Kind`

struct Contest {
    int64_t week = -1, day = -1;
    int32_t points = 0;    // the player's row in the table of segments; 0: he hasn't fought in this season
    int32_t reward = 0;    // the reward that waits to be collected
    uint8_t attempts = 0,  // attempts left on `day`
        purchases = 0;     // how many more attempts can be bought on `day`
    Purchases bought{};    // how many more entries of each pool the player can use
    bool fought = false;   // whether he has fought on `day`
    auto fields() { return std::tie(week, day, points, reward, attempts, purchases, bought, fought); }
};

// The running search or match, which isn't saved.
struct Match {
    double found = 0;     // when an opponent will be found; 0: no search
    double reported = 0;  // when the report of the match is sent; 0: no match
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING record{};
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT report{};
    auto fields() { return std::tuple<>(); }
};

// Returns the player's season. The first call of each day pays for the last one, and renews his attempts.
Contest& contestOf(Account& me) {
    Contest& contest = me.get<Contest>();
    const int64_t day = today();
    if (contest.day == day) return contest;
    // A day with a match is paid once it is over, also if its season has ended.
    const ChampionshipSegment* segment = tables().GetChampionshipSegmentItem(contest.points);
    if (contest.fought && segment) contest.reward += segment->Value;
    contest.fought = false;
    if (contest.week != week()) contest = {.week = week(), .reward = contest.reward};  // a new season
    const ChampionshipRules& rules = tables().championshipRules();
    contest.day = day;
    contest.attempts = rules.FreeNum;
    contest.purchases = rules.PayNum;
    return contest;
}

// --- The heroes, talents and verses from which all players choose

using Season = MSG_RESP_HERO_CHAMPIONSHIP_INFO;

ChampionshipRules::Choices rulesOf(Kind kind) {
    const ChampionshipRules& rules = tables().championshipRules();
    switch (kind) {
        case Heroes: return rules.HeroNum;
        case Talents: return rules.TalentNum;
        case Inscriptions: return rules.EquipmentNum;
    }
    return {};
}

// Whether the tables have this id. Heroes are looked up for this week's map.
bool isOffered(Kind kind, uint16_t id) {
    constexpr uint8_t firstList = 1;
    const ChampionshipMap* ground = tables().GetChampionshipMapItem(currentMap());
    switch (kind) {
        case Heroes: return tables().GetChampionshipHero(ground ? ground->Typ : firstList, id);
        case Talents: return tables().GetChampionshipTalent(id);
        case Inscriptions: return tables().GetChampionshipPosy(id);
    }
    return false;
}

std::vector<uint16_t> pool(Kind kind) {
    constexpr uint16_t lastId = 19'999;  // higher ids aren't looked for
    const auto count = size_t(std::clamp(rulesOf(kind).count, 0, Season::MostChoices));
    std::vector<uint16_t> found;
    for (uint16_t id = 1; id <= lastId && found.size() < count; ++id)
        if (isOffered(kind, id)) found.push_back(id);
    return found;
}

// Returns the pool without the entries that a player still has to buy. `bought`: how many he has bought.
std::vector<uint16_t> openPool(Kind kind, int bought) {
    std::vector<uint16_t> open = pool(kind);
    open.resize(size_t(rulesOf(kind).usable(int(open.size()), bought)));
    return open;
}

// --- Ranks

// Points of the simulated players and guilds, by their index.
int32_t pointsAt(size_t place) { return std::max(6 - int32_t(place), 1); }

struct Place {
    std::string name;
    int32_t points;
};

std::vector<Place> ranks(Account& me, ChampionshipRanking which) {
    std::vector<Place> all;
    constexpr const char* clubs[] = {"Soup Society", "The Night Watch", "Lantern Bearers"};
    if (which == RanksGuilds)
        for (const char* club : clubs) all.push_back({club, pointsAt(all.size())});
    else
        for (const PlayerStart& simulated : World::simulatedPlayers())
            all.push_back({simulated.name, pointsAt(all.size())});
    if (const int32_t own = contestOf(me).points; own && which != RanksGuilds)
        all.push_back({me.get<Profile>().name, own});
    std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.points > b.points; });
    return all;
}

int rankOf(Account& me) {  // among players, from 1; 0: he hasn't fought in this season
    if (!contestOf(me).points) return 0;
    const auto all = ranks(me, RanksPlayers);
    const auto own = std::ranges::find(all, me.get<Profile>().name, &Place::name);
    return own == all.end() ? 0 : int(own - all.begin()) + 1;
}

void sendRanks(Account& me, const MSG_REQUEST_CHAMPIONSHIP_RANKINFO& request) {  // message 3662
    const auto all = ranks(me, ChampionshipRanking(request.ranking));
    MSG_RESP_CHAMPIONSHIP_RANKINFO m{};
    m.total = int32_t(all.size());
    m.page = std::clamp(request.page, 0, std::max(m.pages() - 1, 0));
    if (request.ranking == RanksPlayers) {
        m.ownSegment = contestOf(me).points;
        m.ownRank = rankOf(me);
    }
    for (const auto& [name, points] : pageOf(all, size_t(m.page), m.EntriesAPage)) {
        auto& entry = m.entries[m.count++];
        setText(entry.name, name);
        entry.segment = points;
    }
    me.send(m);
}

// Fills in the player's attempts and purchases.
void writePurchases(const Contest& contest, auto& m) {
    m.attempts = contest.attempts;
    m.purchases = contest.purchases;
    m.boughtHeroes = contest.bought[Heroes];
    m.boughtTalents = contest.bought[Talents];
    m.boughtPosys = contest.bought[Inscriptions];
}

void sendSeason(Account& me) {  // message 3650
    const Contest& contest = contestOf(me);
    Season m{};
    m.phaseSeconds = m.seasonSeconds = uint32_t(Week - engine::Time::calendar() % Week);
    m.segment = contest.points;
    m.rank = rankOf(me);
    m.reward = contest.reward;
    m.season = int32_t(week());
    const auto fill = [](Kind kind, uint16_t(&ids)[Season::MostChoices], uint8_t& count) {
        const std::vector<uint16_t> offered = pool(kind);
        std::copy(offered.begin(), offered.end(), ids);
        count = uint8_t(offered.size());
    };
    fill(Heroes, m.heroes, m.heroCount);
    fill(Talents, m.talents, m.talentCount);
    fill(Inscriptions, m.posys, m.posyCount);
    m.map = currentMap();
    writePurchases(contest, m);
    me.send(m);
}

// --- What the player can buy, and his reward

using Purchase = MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM;

Purchase::Result sellAttempt(Account& me) {
    Contest& contest = contestOf(me);
    if (!contest.purchases) return Purchase::NoMore;
    if (!pay(me, Sparks, tables().championshipRules().CashNum)) return Purchase::TooPoor;
    ++contest.attempts;
    --contest.purchases;
    return Purchase::Bought;
}

// Unlocks the next entry of a pool.
Purchase::Result unlock(Account& me, Kind kind) {
    uint8_t& bought = contestOf(me).bought[kind];
    if (bought >= rulesOf(kind).locked) return Purchase::NoMore;
    if (!pay(me, Sparks, rulesOf(kind).price)) return Purchase::TooPoor;
    ++bought;
    return Purchase::Bought;
}

void sell(Account& me, const MSG_REQUEST_HERO_CHAMPIONSHIP_BUY_NUM& request) {  // message 3654
    Purchase m{};
    m.kind = request.kind;
    if (request.kind == BuyAttempt)
        m.result = sellAttempt(me);
    else if (request.kind <= BuyInscription)
        m.result = unlock(me, Kind(request.kind - BuyHero));
    else
        m.result = m.Unknown;
    writePurchases(contestOf(me), m);
    me.send(m);
}

void payReward(Account& me) {  // message 3656
    Contest& contest = contestOf(me);
    MSG_RESP_HERO_CHAMPIONSHIP_REWARD m{};
    m.result = !contest.reward;
    earn(me, Receipts, std::exchange(contest.reward, 0));
    me.send(m);
}

// --- Line-ups

using Verse = std::array<uint16_t, 4>;  // its lines

template <class T>
bool isIn(const std::vector<T>& all, const T& one) {
    return std::ranges::count(all, one);
}

// Whether all heroes of a line-up are different ones from the pool, each on a square of his own.
template <class Lineup>
bool areHeroesAllowed(const Lineup& lineup, const std::vector<uint16_t>& pool) {
    std::set<uint16_t> kinds, cells;
    return std::ranges::all_of(lineup, [&](const auto& hero) {
        const bool isNew = kinds.insert(hero.kind).second && cells.insert(hero.cell).second;
        return isNew && isIn(pool, hero.kind) && hero.cell >= 1 && hero.cell <= Squares;
    });
}

// Whether each talent is in the pool, and isn't used by more heroes than its `LimitNum`.
template <class Lineup>
bool areTalentsAllowed(const Lineup& lineup, const std::vector<uint16_t>& pool) {
    std::map<uint16_t, int> uses;
    return std::ranges::all_of(lineup, [&](const auto& hero) {
        return !hero.talent || (isIn(pool, hero.talent) &&
                                ++uses[hero.talent] <= tables().GetChampionshipTalent(hero.talent)->LimitNum);
    });
}

template <class Lineup>
bool areVersesAllowed(const Lineup& lineup, const std::vector<uint16_t>& pool) {
    std::map<Verse, int> limits, uses;
    for (uint16_t id : pool) {
        const T_ChampionshipPosy& row = *tables().GetChampionshipPosy(id);
        limits.emplace(std::to_array(row.Equipment), row.LimitNum);
    }
    return std::ranges::all_of(lineup, [&](const auto& hero) {
        return !hero.posys[0] || (limits.contains(hero.posys) && ++uses[hero.posys] <= limits[hero.posys]);
    });
}

// Checks a line-up, and sets the levels of its heroes, which the client can't choose. False: it isn't
// allowed. `bought`: see `Contest`.
bool enrol(HeroChampionshipUserInfo& side, const Purchases& bought) {
    const ChampionshipMap* ground = tables().GetChampionshipMapItem(currentMap());
    if (!ground || !side.count || side.count > std::min<size_t>(ground->HeroNum, std::size(side.heroes)))
        return false;
    const std::span lineup(side.heroes, side.count);
    if (!areHeroesAllowed(lineup, openPool(Heroes, bought[Heroes])) ||
        !areTalentsAllowed(lineup, openPool(Talents, bought[Talents])) ||
        !areVersesAllowed(lineup, openPool(Inscriptions, bought[Inscriptions])))
        return false;
    uint8_t id = 0;
    for (auto& hero : lineup) {
        const T_ChampionshipHero& row = *tables().GetChampionshipHero(ground->Typ, hero.kind);
        hero.level = row.Level;
        hero.skillLevel = row.SkillLevel;
        hero.id = ++id;
        hero.posyLevel = hero.posys[0] ? 1 : 0;
    }
    return true;
}

// The heroes of a simulated player, with squares and talents that depend on his id. `place`: his index.
HeroChampionshipUserInfo lineupOf(const PlayerStart& simulated, size_t place) {
    const ChampionshipMap* ground = tables().GetChampionshipMapItem(currentMap());
    std::vector<uint16_t> heroes = openPool(Heroes, 0), talents = openPool(Talents, 0);
    const size_t from = size_t(simulated.userId);
    std::rotate(heroes.begin(), heroes.begin() + int64_t(from % heroes.size()), heroes.end());
    HeroChampionshipUserInfo side{};
    side.userId = simulated.userId;
    setText(side.name, simulated.name);
    side.segment = pointsAt(place);
    side.count = uint8_t(std::min<size_t>({ground->HeroNum, heroes.size(), std::size(side.heroes)}));
    for (uint8_t i = 0; i < side.count; ++i) {
        side.heroes[i].kind = heroes[i];
        side.heroes[i].cell = uint8_t(1 + (from * 2 + i * 2u) % Squares);
        side.heroes[i].talent = talents[(from + i) % talents.size()];
    }
    return side;
}

// --- A match

// Returns the index of a simulated player who has about as many points as the player. If there are several,
// `chance` chooses one.
size_t opponentFor(const Contest& contest, uint32_t chance) {
    std::vector<size_t> places(World::simulatedPlayers().size());
    std::iota(places.begin(), places.end(), size_t(0));
    const int32_t points = std::clamp(contest.points, 1, pointsAt(0));
    std::erase_if(places, [=](size_t place) { return std::abs(pointsAt(place) - points) > 1; });
    return places[chance % places.size()];
}

void search(Account& me, const MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE& request) {  // message 3652
    Match& match = me.get<Match>();
    match.found = 0;
    if (request.cancels) return;
    const Contest& contest = contestOf(me);
    HeroChampionshipUserInfo side = request.user;
    side.userId = me.userId;
    setText(side.name, me.get<Profile>().name);
    side.segment = contest.points;
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE m{};
    if (!enrol(side, contest.bought))
        m.result = m.LineupIsWrong;
    else if (!contest.attempts || contest.reward)
        m.result = m.Refused;
    else
        match.found = now() + seconds(SearchSeconds);
    match.record.second = side;
    me.send(m);
}

// Simulates a match. Returns 1 if the player wins, -1 if he loses, and 0 for a draw.
int play(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING& match) {
    const auto side = [&match](const HeroChampionshipUserInfo& user, E_Game_Camp_State camp) {
        return [&match, &user, camp](const SceneStage& stage) {
            return championshipFighters(user, match.map, camp, stage);
        };
    };
    return UnseenFight{.mode = StateChampionship,
                       .map = match.map,
                       .seed = match.seed,
                       .seconds = MatchSeconds,
                       .attackers = side(match.second, CampAttacker),
                       .defenders = side(match.first, CampDefender)}
        .play()
        .winner;
}

// Plays the match, stores what the player gains or loses, and fills the report.
void settleMatch(Account& me) {
    Match& match = me.get<Match>();
    Contest& contest = contestOf(me);
    const ChampionshipRules& rules = tables().championshipRules();
    match.report = {};
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT& report = match.report;
    report.userId = me.userId;
    report.result = play(match.record);
    report.oldSegment = std::max(contest.points, 1);
    const int32_t points = report.oldSegment + report.result;
    report.segment = tables().GetChampionshipSegmentItem(points) ? points : report.oldSegment;
    report.keepsakes = report.result > 0 ? rules.HeroChipMax : rules.HeroChip;
    contest.points = report.segment;
    contest.fought = true;
    earn(me, Keepsakes, report.keepsakes);
}

void beginMatch(Account& me) {
    Match& match = me.get<Match>();
    Contest& contest = contestOf(me);
    // During the search another season may have begun, with another map.
    if (!enrol(match.record.second, contest.bought))
        return me.send(
            MSG_RESP_HERO_CHAMPIONSHIP_BATTLE{.result = MSG_RESP_HERO_CHAMPIONSHIP_BATTLE::LineupIsWrong});
    match.record.second.segment = contest.points;
    const auto chance = uint32_t(engine::randomInt());
    match.record.seed = chance;
    match.record.map = currentMap();
    const size_t place = opponentFor(contest, chance);
    match.record.first = lineupOf(World::simulatedPlayers()[place], place);
    enrol(match.record.first, {});
    if (contest.attempts) --contest.attempts;
    settleMatch(me);
    match.reported = now() + seconds(ReportSeconds);
    me.send(match.record);
}

void goOn(Account& me) {
    Match& match = me.get<Match>();
    if (match.found && now() >= match.found) {
        match.found = 0;
        beginMatch(me);
    }
    if (match.reported && now() >= match.reported) {
        match.reported = 0;
        me.send(match.report);
    }
}

// Called when the player has used tickets.
void fightAgain(Account& me, int times) {
    contestOf(me).attempts = uint8_t(std::min(contestOf(me).attempts + times, 255));
}

}  // namespace

void InstallChampionship() {
    whenUsed(ChampionshipTicket, fightAgain);
    inTriesLeft([](Account& me, TriesLeft& m) { m.championship = contestOf(me).attempts; });
    on(3650, sendSeason);
    onlyWhile(hasOpened<FeatureChampionship>, {numberOf<MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE>});
    on(search);
    on(sell);
    on(3656, payReward);
    on(sendRanks);
    eachStep(goOn);
}

}  // namespace sample
