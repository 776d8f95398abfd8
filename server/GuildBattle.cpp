// The guilds' season, in groups of five guilds. For 20 hours members raid the towns of the other guilds, then
// the result is shown for four hours.
#include <algorithm>
#include <cmath>
#include <functional>
#include <ranges>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/Raid.h"

namespace sample {

namespace {

// A round is a season and the pause after it. Each round takes a day, so that players find the next season at
// the same time of day.
constexpr double SeasonLasts = ms(20 * Hour), PauseLasts = ms(4 * Hour),
                 RoundLasts = SeasonLasts + PauseLasts;
constexpr double RaidEvery = ms(15 * Minute);  // time between raids of simulated players
constexpr size_t KeptReports = 80;             // how many reports of all guilds together are kept

// The running season, or the last one during the pause after it. In World::sharedData().
struct ClubSeason {
    int32_t number = 0;  // rises with each season
    bool runs = false;   // false: the pause after a season
    double ends = 0;     // when the season, or the pause, ends
    double nextRaid = 0;
    struct Score {
        int64_t userId = 0;
        int32_t club = 0;  // guild that has these points, also if he leaves it
        uint32_t points = 0;
    };
    std::vector<Score> scores;
    struct Report {        // a report on a raid
        int32_t club;      // the attacked guild
        int64_t attacker;  // a player of another guild
        double when;
        uint8_t destroyed;  // his stars and percent, as `starsOf` reads them
        uint32_t points;    // what the defender got for holding his town; 0: he didn't
    };
    std::vector<Report> reports;
    auto fields() { return std::tie(number, runs, ends, nextRaid, scores, reports); }
};

struct ClubAttacks {
    int32_t number = 0;              // the season of `used`, `beaten` and `stoppedBy`
    uint8_t used = 0;                // attacks that count: attacks without a star don't
    std::vector<int64_t> beaten;     // players whom the member has beaten, and can't attack again
    uint32_t storage = 0;            // what the opponent is worth in points; stars win a part of it
    uint32_t honor = 0, score = 0;   // ribbons and receipts that the player can collect
    double read = 0;                 // reports up to this time count as read
    std::vector<int64_t> stoppedBy;  // defenders who have stopped him
    auto fields() { return std::tie(number, used, beaten, storage, honor, score, read, stoppedBy); }
};

// The time up to which the client has been sent reports since its login.
struct ReportsTold {
    double until = 0;
    auto fields() { return std::tie(); }  // isn't saved
};

ClubSeason& season(World& world) { return world.sharedData().get<ClubSeason>(); }

// Returns the player's values. When another season has begun, resets what counts for one season.
ClubAttacks& attacksOf(Account& me) {
    ClubAttacks& mine = me.get<ClubAttacks>();
    const ClubSeason& current = season(me.world);
    if (current.runs && mine.number != current.number) {
        mine.number = current.number;
        mine.used = 0;
        mine.beaten.clear();
        mine.stoppedBy.clear();
    }
    return mine;
}

// Returns what a player has won for this guild; null: nothing yet.
ClubSeason::Score* scoreOf(World& world, const Club& club, int64_t userId) {
    for (ClubSeason::Score& score : season(world).scores)
        if (score.club == club.id && score.userId == userId) return &score;
    return nullptr;
}
uint32_t pointsOf(World& world, const Club& club, int64_t userId) {
    const ClubSeason::Score* score = scoreOf(world, club, userId);
    return score ? score->points : 0;
}
uint32_t pointsOf(World& world, const Club& club) {
    uint32_t sum = 0;
    for (const ClubSeason::Score& score : season(world).scores)
        if (score.club == club.id) sum += score.points;
    return sum;
}
void addPoints(World& world, int64_t userId, uint32_t points) {
    const Club* club = clubs(world).of(userId);
    if (!club || !points) return;
    if (ClubSeason::Score* score = scoreOf(world, *club, userId))
        score->points += points;
    else
        season(world).scores.push_back({userId, club->id, points});
}

// Returns the other guilds of a guild's group. Those with players among their members come first.
std::vector<Club*> othersOf(World& world, const Club& own) {
    std::vector<Club*> others;
    for (Club& club : clubs(world).all)
        if (club.id != own.id) others.push_back(&club);
    std::ranges::stable_partition(others, [](const Club* club) {
        return std::ranges::any_of(club->members,
                                   [](const ClubMember& member) { return !isSimulated(member.userId); });
    });
    others.resize(std::min(others.size(), GuildOpponents));
    return others;
}

// Returns a guild's place in its group, from 0. Guilds with equal points share one.
size_t placeOf(World& world, const Club& club) {
    const uint32_t points = pointsOf(world, club);
    return size_t(std::ranges::count_if(othersOf(world, club),
                                        [&](const Club* other) { return pointsOf(world, *other) > points; }));
}

// Returns what each member with points gets in addition to his own, without the bonus for the guild's place.
uint32_t rewardOf(World& world, const Club& club) { return pointsOf(world, club) / 10; }

ConsortiaBattleOpponentConsortia cardOf(World& world, const Club& club) {
    ConsortiaBattleOpponentConsortia card{.guildId = uint32_t(club.id),
                                          .score = pointsOf(world, club),
                                          .battlePower = uint32_t(club.battlePower(world)),
                                          .banner = club.banner};
    setText(card.name, club.name);
    return card;
}

// --- What members are sent

void sendTime(Account& me) {  // message 3100
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_TIME>(me);
    m.honor = attacksOf(me).honor;
    m.score = attacksOf(me).score;
    m.seconds = uint32_t(secondsUntil(season(me.world).ends));
    m.runs = season(me.world).runs;
    me.send(m);
}

// `Record`: for the running season `MSG_RESP_CONSORTIA_BATTLE_INFO`, for the last one
// `MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE`, which has fewer values.
template <class Record>
void sendInfo(Account& me) {  // messages 3102, 3115
    auto m = reply<Record>(me);
    const Club* club = clubOf(me);
    m.result = club ? GuildBattleRefusal::None : GuildBattleRefusal::NotQualified;
    if (club) {
        m.guildScore = pointsOf(me.world, *club);
        m.ownScore = pointsOf(me.world, *club, me.userId);
        const auto others = othersOf(me.world, *club);
        for (size_t i = 0; i < others.size(); ++i) m.opponents[i] = cardOf(me.world, *others[i]);
    }
    if constexpr (requires { m.beaten; }) {
        const ClubAttacks& mine = attacksOf(me);
        m.guildReward = club ? rewardOf(me.world, *club) : 0;
        m.used = mine.used;
        m.beatenCount = uint8_t(std::min(mine.beaten.size(), std::size(m.beaten)));
        std::copy_n(mine.beaten.begin(), m.beatenCount, m.beaten);
    }
    me.send(m);
}

struct Ranked {
    int64_t userId;
    uint32_t points;
};
std::vector<Ranked> ranksIn(World& world, const Club& club) {
    std::vector<Ranked> members;
    for (const ClubMember& member : club.members)
        members.push_back({member.userId, pointsOf(world, club, member.userId)});
    std::ranges::stable_sort(members, std::greater{}, &Ranked::points);
    return members;
}

// Returns the page of a member; 0 for other players.
size_t pageWith(const std::vector<Ranked>& members, int64_t userId) {
    const auto own = std::ranges::find(members, userId, &Ranked::userId);
    return own == members.end() ? 0 : size_t(own - members.begin()) / RowsPerPage;
}

// `Answer`: the answer's number. By it the client knows whether these are ranks of the running season or of
// the last one.
template <uint16_t Answer>
void sendRanks(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE_GUILD& request) {  // messages 3104, 3117
    const Club* club = clubs(me.world).find(int32_t(request.guildId));
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_RANK>(me, Answer);
    if (!club) {
        m.result = GuildBattleRefusal::NoRanks;
        return me.send(m);
    }
    const std::vector<Ranked> members = ranksIn(me.world, *club);
    const size_t page = request.page == OwnRankPage ? pageWith(members, me.userId) : request.page;
    m.guildId = request.guildId;
    m.page = uint8_t(page);
    m.total = uint8_t(members.size());
    GuildBattleRank* row = m.ranks;
    for (const Ranked& member : pageOf(members, page)) {
        const Profile& profile = me.world.find(member.userId)->get<Profile>();
        *row = {.userId = member.userId, .battlePower = profile.battlePower(), .score = member.points};
        setText(row->name, profile.name);
        ++row;
    }
    me.send(m);
}

void sendMembers(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE_GUILD& request) {  // message 3106
    const Club* club = clubs(me.world).find(int32_t(request.guildId));
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_MEMBER>(me);
    if (!club) {
        m.result = GuildBattleRefusal::NoMembers;
        m.last = 1;
        return me.send(m);
    }
    for (const ClubMember& member : club->members) {
        if (m.count == std::size(m.members)) {  // full: the others follow in the next message
            me.send(m);
            m.count = 0;
        }
        const Profile& profile = me.world.find(member.userId)->get<Profile>();
        ConsortiaBattleMember& row = m.members[m.count++];
        row = {.userId = member.userId, .battlePower = profile.battlePower()};
        setText(row.name, profile.name);
    }
    m.last = 1;
    me.send(m);
}

void sendReports(Account& me) {  // message 3119
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_REPORT>(me);
    const Club* club = clubOf(me);
    ReportsTold& told = me.get<ReportsTold>();
    double& read = attacksOf(me).read;
    // The client first requests the reports to count them, and then again while the player looks at them. So
    // those that were sent before have been read now.
    read = std::max(read, told.until);
    m.last = 1;
    const std::vector<ClubSeason::Report>& reports = season(me.world).reports;
    for (const ClubSeason::Report& raid : std::views::reverse(reports)) {  // the newest raids first
        if (!club || raid.club != club->id) continue;
        const bool wasHeld = raid.points > 0;
        ++(wasHeld ? m.held : m.fallen);
        if (m.count == std::size(m.reports)) continue;  // the record is full, but all raids are counted
        ConsortiaBattleReport& report = m.reports[m.count++];
        const Club* theirs = clubs(me.world).of(raid.attacker);
        setText(report.guild, theirs ? theirs->name : "");
        setText(report.player, me.world.find(raid.attacker)->get<Profile>().name);
        report.secondsAgo = int32_t((now() - raid.when) / 1000);
        report.points = raid.points;
        report.destroyed = raid.destroyed;
        report.read = raid.when <= read;
        report.banner = theirs ? theirs->banner : 0;
    }
    told.until = now();
    me.send(m);
}

void payReward(Account& me) {  // message 3112
    ClubAttacks& mine = attacksOf(me);
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_REWARD>(me);
    m.honor = std::exchange(mine.honor, 0);
    m.score = std::exchange(mine.score, 0);
    m.result = m.honor || m.score ? m.Given : m.Nothing;
    earn(me, Ribbons, m.honor);
    earn(me, Receipts, m.score);
    me.send(m);
}

// --- An attack

using Attack = MSG_RESP_CONSORTIA_BATTLE;

// Returns `Begins` if the player may attack the town of `target`.
Attack::Result checkAttack(Account& me, int64_t target) {
    const Club *own = clubOf(me), *theirs = clubs(me.world).of(target);
    const ClubAttacks& mine = attacksOf(me);
    if (!season(me.world).runs) return Attack::NotRunning;
    if (!own) return Attack::NotQualified;
    if (!me.world.find(target) || !theirs || theirs == own) return Attack::TargetIsGone;
    if (std::ranges::count(mine.beaten, target)) return Attack::TargetIsGone;
    return mine.used < tables().guildBattlesMax() ? Attack::Begins : Attack::NoAttackLeft;
}

void attack(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE& request) {  // message 3108
    constexpr uint32_t leastStorage = 400, storagePerLevel = 25;
    auto m = reply<Attack>(me);
    m.target = request.target;
    m.result = checkAttack(me, request.target);
    if (m.result != m.Begins) return me.send(m);
    Account& enemy = *me.world.find(request.target);
    reviveForBattle(me, request.revives);
    startBattle(me, enemy, {.ofClubs = true});
    m.storage = leastStorage + storagePerLevel * enemy.get<Profile>().level;
    attacksOf(me).storage = m.storage;
    me.send(m);
    attackTown(me, enemy, StateGuildBattle);
}

// Returns the points that an attacker gets for his stars.
uint32_t pointsFor(uint32_t storage, int stars) { return storage * uint32_t(guildBattleShare(stars)) / 100; }

// --- Raids of simulated players, and the season

// Copies points and places to the values that the windows of guilds show.
void showSeason(World& world) {
    for (Club& club : clubs(world).all) {
        club.season.battleScore = int32_t(pointsOf(world, club));
        club.season.battleRank = club.season.battleScore ? uint8_t(placeOf(world, club) + 1) : uint8_t(0);
    }
}

struct ClubRaid {
    int32_t club;  // the attacked guild
    int64_t attacker, defender;
    double when;
    uint8_t destroyed;  // stars and percent, as `starsOf` reads them
    uint32_t points;    // for the attacker
};
// Records a raid on a guild. The attacker gets his points; if he has won no star, the defender gets some.
void record(World& world, const ClubRaid& raid) {
    constexpr uint32_t forHolding = 20;
    auto& reports = season(world).reports;
    const uint32_t held = starsOf(raid.destroyed) ? 0 : forHolding;
    addPoints(world, raid.attacker, raid.points);
    addPoints(world, raid.defender, held);
    reports.push_back({.club = raid.club,
                       .attacker = raid.attacker,
                       .when = raid.when,
                       .destroyed = raid.destroyed,
                       .points = held});
    if (reports.size() > KeptReports) reports.erase(reports.begin());
    showSeason(world);
}

// Runs every quarter of an hour: a guild raids another one if the member whose turn it is is simulated.
void raidEachOther(World& world, ClubSeason& current) {
    const std::vector<Club>& all = clubs(world).all;
    // If the servers were stopped, the raids of one season at most are made up for.
    const double when = std::max(current.nextRaid, now() - SeasonLasts);
    current.nextRaid = when + RaidEvery;
    if (all.size() < 2) return;
    // Which guilds and members fight, and the results, follow from the time. The factors only mix them.
    const auto turn = size_t(current.nextRaid / RaidEvery);
    const size_t distance = 1 + turn / 7 % (all.size() - 1);  // between the guilds in the list
    const Club& attackers = all[turn % all.size()];
    const Club& defenders = all[(turn + distance) % all.size()];
    const ClubMember& attacker = attackers.members[turn * 5 % attackers.members.size()];
    if (!isSimulated(attacker.userId)) return;
    constexpr uint32_t storage = 600;
    const auto percent = uint8_t(30 + turn * 37 % 71);  // from 30 to 100
    record(world, {.club = defenders.id,
                   .attacker = attacker.userId,
                   .defender = defenders.members[turn % defenders.members.size()].userId,
                   .when = when,
                   .destroyed = percent,
                   .points = pointsFor(storage, starsOf(percent))});
}

// Adds the players' rewards. All points that a player has won count, for whichever guild. The guild for which
// he has won most adds its reward.
void endSeason(World& world) {
    for (Account* player : world.players()) {
        ClubSeason::Score best;
        uint32_t own = 0;
        for (const ClubSeason::Score& score : season(world).scores) {
            if (score.userId != player->userId) continue;
            own += score.points;
            if (score.points > best.points) best = score;
        }
        if (!own) continue;
        ClubAttacks& mine = player->get<ClubAttacks>();
        mine.honor += own;
        if (const Club* club = clubs(world).find(best.club)) {
            const int percent = 100 + guildBattleBonus(placeOf(world, *club));
            mine.honor += rewardOf(world, *club) * uint32_t(percent) / 100;
        }
        mine.score += own / 4 + 10;
    }
}

void beginSeason(World& world) {
    ClubSeason& current = season(world);
    ++current.number;
    current.scores.clear();
    current.reports.clear();
    showSeason(world);
    current.nextRaid = now() - ms(6 * Hour);  // simulated players have begun already
}

// Returns when the season or pause after this one ends. Rounds during which the servers were stopped are
// skipped.
double endOfNext(const ClubSeason& current) {
    const double since = current.ends > 0 ? current.ends : now();
    const double skipped = std::floor((now() - since) / RoundLasts) * RoundLasts;
    return since + skipped + (current.runs ? PauseLasts : SeasonLasts);
}

void work(Account& me) {
    ClubSeason& current = season(me.world);
    while (current.runs && std::min(now(), current.ends) >= current.nextRaid)
        raidEachOther(me.world, current);
    if (now() < current.ends) return;
    if (current.runs) endSeason(me.world);
    current.ends = endOfNext(current);
    current.runs = !current.runs;
    if (current.runs) beginSeason(me.world);
    // Shows players at once that a reward waits, or that a season has begun.
    for (Account* player : me.world.players())
        if (clubOf(*player)) sendTime(*player);
}

// --- The end of an attack

// For an attack that has won stars: removes the dead soldiers, and lets the dead heroes recover.
void applyLosses(Account& me, const std::vector<Raid::Fallen>& fallen) {
    for (auto [yard, id] : fallen) {
        if (yard != Raid::Fallen::OfHeroes)
            loseSoldier(me, yard, uint16_t(id));
        else if (const Hero* hero = me.get<Heroes>().find(uint32_t(id)))
            startRecovery(me, *hero);
    }
}

MSG_RESP_CONSORTIA_BATTLE_RESULT finishRaid(Account& me) {
    Raid& raid = me.get<Raid>();
    raid.ofClubs = false;
    const Account* enemy = me.world.find(std::exchange(raid.enemy, 0));
    const bool runs = season(me.world).runs;
    ClubAttacks& mine = attacksOf(me);
    const std::vector<Raid::Fallen> fallen = std::exchange(raid.fallen, {});
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_RESULT>(me);
    m.counted = runs;
    if (!std::exchange(raid.begun, false)) return m;

    const uint8_t destroyed = raidResult(raid.percent, raid.lampFell);
    m.stars = uint8_t(starsOf(destroyed));
    if (runs && m.stars) m.points = int32_t(pointsFor(mine.storage, m.stars));
    // Stopping an attacker counts once for each defender.
    const bool wasStopped = enemy && std::ranges::count(mine.stoppedBy, enemy->userId);
    if (m.stars) {
        if (enemy) mine.beaten.push_back(enemy->userId);
        applyLosses(me, fallen);
    } else {
        if (enemy && !wasStopped) mine.stoppedBy.push_back(enemy->userId);
        if (mine.used) --mine.used;  // an attack without a star is free, also if it was interrupted
    }
    const Club* theirs = enemy ? clubs(me.world).of(enemy->userId) : nullptr;
    if (theirs && runs && (m.stars || !wasStopped))
        record(me.world, {.club = theirs->id,
                          .attacker = me.userId,
                          .defender = enemy->userId,
                          .when = now(),
                          .destroyed = destroyed,
                          .points = uint32_t(m.points)});
    return m;
}

bool finish(Account& me, const BattleEnd&) {
    if (!me.get<Raid>().ofClubs) return false;
    me.send(finishRaid(me));
    // Updates the season's window of all players in guilds, and with it the attacker's remaining attacks.
    for (Account* player : me.world.players()) {
        const LanguageScope him(player->language);
        if (clubOf(*player)) sendInfo<MSG_RESP_CONSORTIA_BATTLE_INFO>(*player);
    }
    return true;
}

bool finishUnreported(Account& me) {
    if (!me.get<Raid>().ofClubs) return false;
    finishRaid(me);
    return true;
}

// An attack counts from its beginning. If it wins no star, `finishRaid` takes that back.
void countAttack(Account& me) {
    if (me.get<Raid>().ofClubs) ++attacksOf(me).used;
}

}  // namespace

void InstallGuildBattle() {
    whenUsed(ClubTicket, [](Account& me, int) { attacksOf(me).used = 0; });
    whenBattleBegins(countAttack);
    onBattleEnd(finish);
    onBreakOff(finishUnreported);
    on(3100, sendTime);
    on(3102, sendInfo<MSG_RESP_CONSORTIA_BATTLE_INFO>);
    on(3104, sendRanks<3105>);
    on(3106, sendMembers);
    on(attack);
    on(3112, payReward);
    on(3115, sendInfo<MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE>);
    on(3117, sendRanks<3118>);
    on(3119, sendReports);
    atLogin([](Account& me) { me.get<ReportsTold>() = {}; });
    eachStep(work);
}

}  // namespace sample
