// The guilds' season, in groups of five guilds. For 20 hours members raid the towns of the other guilds, then
// the result is shown for four hours.
#include <algorithm>
#include <cmath>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/Raid.h"

namespace sample {

namespace {

constexpr double FightsFor = ms(20 * Hour), RestsFor = ms(4 * Hour), Round = FightsFor + RestsFor,
                 RaidEvery = ms(15 * Minute);
constexpr size_t KeptReports = 80;  // raids of all guilds

struct ClubSeason {  // in World::sharedData()
    int32_t number = 0;
    bool runs = false;
    double ends = 0, nextRaid = 0;
    struct Score {
        int64_t userId = 0;
        int32_t club = 0;  // guild that has these points, also if he leaves it
        uint32_t points = 0;
    };
    std::vector<Score> scores;
    struct Called {     // a raid
        int32_t club;   // the attacked guild
        int64_t guest;  // the attacker
        double when;
        uint8_t destroyed;  // his stars and percent, as `starsOf` reads them
        uint32_t points;    // what the defender got for holding his town; 0: he didn't
    };
    std::vector<Called> raids;
    auto fields() { return std::tie(number, runs, ends, nextRaid, scores, raids); }
};

struct ClubAttacks {
    int32_t number = 0;  // the season of `used`, `beaten` and `stoppedBy`
    uint8_t used = 0;
    std::vector<int64_t> beaten;
    uint32_t storage = 0;            // what the opponent is worth in points; stars win a part of it
    uint32_t honor = 0, score = 0;   // rewards that the player can collect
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

ClubAttacks& attacksOf(Account& me) {
    ClubAttacks& mine = me.get<ClubAttacks>();
    const ClubSeason& current = season(me.world);
    if (current.runs && mine.number != current.number)
        mine.number = current.number, mine.used = 0, mine.beaten.clear(), mine.stoppedBy.clear();
    return mine;
}

uint32_t pointsOf(World& world, const Club& club) {
    uint32_t sum = 0;
    for (const ClubSeason::Score& score : season(world).scores)
        if (score.club == club.id) sum += score.points;
    return sum;
}
uint32_t pointsOf(World& world, const Club& club, int64_t userId) {
    for (const ClubSeason::Score& score : season(world).scores)
        if (score.club == club.id && score.userId == userId) return score.points;
    return 0;
}
void addPoints(World& world, int64_t userId, uint32_t points) {
    const Club* club = clubs(world).of(userId);
    if (!club || !points) return;
    for (ClubSeason::Score& score : season(world).scores)
        if (score.club == club->id && score.userId == userId) return void(score.points += points);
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

template <class Record>
void sendInfo(Account& me, Number<Record> id = {}) {
    auto m = reply<Record>(me, id);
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
template <uint16_t Id>
void sendRanks(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE_GUILD& request) {  // messages 3104, 3117
    const Club* club = clubs(me.world).find(int32_t(request.guildId));
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_RANK>(me, Id);
    if (!club) {
        m.result = GuildBattleRefusal::NoRanks;
        return me.send(m);
    }
    std::vector<Ranked> members;
    for (const ClubMember& member : club->members)
        members.push_back({member.userId, pointsOf(me.world, *club, member.userId)});
    std::ranges::stable_sort(members, std::greater{}, &Ranked::points);
    size_t page = request.page;
    if (request.page == OwnRankPage) {
        const auto own = std::ranges::find(members, me.userId, &Ranked::userId);
        page = own == members.end() ? 0 : size_t(own - members.begin()) / RowsPerPage;
    }
    m.guildId = request.guildId;
    m.page = uint8_t(page);
    m.total = uint8_t(members.size());
    for (GuildBattleRank* row = m.ranks; const Ranked& member : pageOf(members, page)) {
        const Profile& profile = me.world.find(member.userId)->get<Profile>();
        *row = {.userId = member.userId, .battlePower = profile.battlePower(), .score = member.points};
        setText(row++->name, profile.name);
    }
    me.send(m);
}

void sendMembers(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE_GUILD& request) {  // message 3106
    const Club* club = clubs(me.world).find(int32_t(request.guildId));
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_MEMBER>(me);
    m.result = club ? GuildBattleRefusal::None : GuildBattleRefusal::NoMembers;
    for (size_t i = 0; club && i < club->members.size(); ++i) {
        if (m.count == std::size(m.members)) me.send(m), m.count = 0;
        const int64_t userId = club->members[i].userId;
        const Profile& profile = me.world.find(userId)->get<Profile>();
        ConsortiaBattleMember& row = m.members[m.count++];
        row = {.userId = userId, .battlePower = profile.battlePower()};
        setText(row.name, profile.name);
    }
    m.last = 1;
    me.send(m);
}

void sendReports(Account& me) {  // message 3119
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_REPORT>(me);
    const Club* club = clubOf(me);
    const ClubSeason& current = season(me.world);
    ReportsTold& told = me.get<ReportsTold>();
    double& read = attacksOf(me).read;
    // The client first requests the reports to count them, and then again while the player looks at them. So
    // those that were sent before have been read now.
    read = std::max(read, told.until);
    m.last = 1;
    for (auto raid = current.raids.rbegin(); club && raid != current.raids.rend(); ++raid) {
        if (raid->club != club->id) continue;
        ++(raid->points ? m.held : m.fallen);
        if (m.count == std::size(m.reports)) continue;
        ConsortiaBattleReport& report = m.reports[m.count++];
        const Club* guests = clubs(me.world).of(raid->guest);
        setText(report.guild, guests ? guests->name : "");
        setText(report.player, me.world.find(raid->guest)->get<Profile>().name);
        report.secondsAgo = int32_t((now() - raid->when) / 1000);
        report.points = raid->points;
        report.destroyed = raid->destroyed;
        report.read = raid->when <= read;
        report.banner = guests ? guests->banner : 0;
    }
    told.until = now();
    me.send(m);
}

void payReward(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE_PLAIN&) {  // message 3112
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

void attack(Account& me, const MSG_REQUEST_CONSORTIA_BATTLE& request) {  // message 3108
    constexpr uint32_t least = 400;
    const ClubSeason& current = season(me.world);
    Account* enemy = me.world.find(request.target);
    const Club* theirs = clubs(me.world).of(request.target);
    ClubAttacks& mine = attacksOf(me);
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE>(me);
    m.target = request.target;
    m.result = !current.runs ? m.NotRunning
               : !clubOf(me) ? m.NotQualified
               : !enemy || !theirs || theirs == clubOf(me) || std::ranges::count(mine.beaten, request.target)
                   ? m.TargetIsGone
               : mine.used >= tables().guildBattlesMax() ? m.NoAttackLeft
                                                         : m.Begins;
    if (m.result) return me.send(m);
    reviveForBattle(me, request.revives);
    startBattle(me, *enemy, {.ofClubs = true});
    mine.storage = m.storage = least + 25u * enemy->get<Profile>().level;
    me.send(m);
    attackTown(me, *enemy, StateGuildBattle);
}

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
    int32_t club;         // the attacked guild
    int64_t guest, host;  // the attacker, and the member whom he has attacked
    double when;
    uint8_t result;   // stars and percent, as `starsOf` reads them
    uint32_t points;  // for the attacker
};
// Records a raid on a guild. The attacker gets his points; if he has won no star, the defender gets some.
void record(World& world, const ClubRaid& raid) {
    constexpr uint32_t forHolding = 20;
    ClubSeason& current = season(world);
    const uint32_t held = starsOf(raid.result) ? 0 : forHolding;
    addPoints(world, raid.guest, raid.points);
    addPoints(world, raid.host, held);
    current.raids.push_back({.club = raid.club,
                             .guest = raid.guest,
                             .when = raid.when,
                             .destroyed = raid.result,
                             .points = held});
    if (current.raids.size() > KeptReports) current.raids.erase(current.raids.begin());
    showSeason(world);
}

// Runs every quarter of an hour: a guild raids another one if the member whose turn it is is simulated.
void raidEachOther(World& world, ClubSeason& current) {
    const std::vector<Club>& all = clubs(world).all;
    const double when = std::max(current.nextRaid, now() - FightsFor);
    current.nextRaid = when + RaidEvery;
    if (all.size() < 2) return;
    const auto turn = size_t(current.nextRaid / RaidEvery);
    const Club& guests = all[turn % all.size()];
    const Club& hosts = all[(turn + 1 + turn / 7 % (all.size() - 1)) % all.size()];
    const ClubMember& guest = guests.members[turn * 5 % guests.members.size()];
    if (&guests == &hosts || !isSimulated(guest.userId)) return;
    constexpr uint32_t storage = 600;
    const auto result = uint8_t(30 + turn * 37 % 71);
    record(world, {.club = hosts.id,
                   .guest = guest.userId,
                   .host = hosts.members[turn % hosts.members.size()].userId,
                   .when = when,
                   .result = result,
                   .points = pointsFor(storage, starsOf(result))});
}

// Adds the players' rewards. All points that a player has won count, for whichever guild. The guild for which
// he has won most adds its reward.
void endPeriod(World& world) {
    for (Account* player : world.players()) {
        ClubSeason::Score best;
        uint32_t own = 0;
        for (const ClubSeason::Score& score : season(world).scores) {
            if (score.userId != player->userId) continue;
            own += score.points;
            if (score.points > best.points) best = score;
        }
        if (!own) continue;
        const Club* club = clubs(world).find(best.club);
        const int bonus = club ? 100 + guildBattleBonus(placeOf(world, *club)) : 0;
        ClubAttacks& mine = player->get<ClubAttacks>();
        mine.honor += own + (club ? rewardOf(world, *club) * uint32_t(bonus) / 100 : 0);
        mine.score += own / 4 + 10;
    }
}

// Returns when the next part of a round ends. A round takes a day, so that players find the next one at the
// same time of day. Rounds during which the servers were stopped are skipped.
double endOfNext(const ClubSeason& before) {
    const double since = before.ends > 0 ? before.ends : now();
    const double slept = std::floor((now() - since) / Round) * Round;
    return since + slept + (before.runs ? RestsFor : FightsFor);
}

void work(Account& me) {
    ClubSeason& current = season(me.world);
    while (current.runs && std::min(now(), current.ends) >= current.nextRaid)
        raidEachOther(me.world, current);
    if (now() >= current.ends) {
        if (current.runs) endPeriod(me.world);
        current.ends = endOfNext(current);
        current.runs = !current.runs;
        if (current.runs) {
            ++current.number;
            current.scores.clear();
            current.raids.clear();
            showSeason(me.world);
            current.nextRaid = now() - ms(6 * Hour);  // simulated players have begun already
        }
        // Shows players at once that a reward waits, or that a season has begun.
        for (Account* player : me.world.players())
            if (clubOf(*player)) sendTime(*player);
    }
}

MSG_RESP_CONSORTIA_BATTLE_RESULT finishRaid(Account& me) {
    Raid& raid = me.get<Raid>();
    raid.ofClubs = false;
    Account* enemy = me.world.find(std::exchange(raid.enemy, 0));
    ClubSeason& current = season(me.world);
    ClubAttacks& mine = attacksOf(me);
    const uint8_t destroyed = raidResult(raid.percent, raid.lampFell);
    auto m = reply<MSG_RESP_CONSORTIA_BATTLE_RESULT>(me);
    const bool begun = std::exchange(raid.begun, false);
    m.stars = begun ? uint8_t(starsOf(destroyed)) : 0;
    m.counted = current.runs;
    const Club* theirs = enemy ? clubs(me.world).of(enemy->userId) : nullptr;
    if (m.counted && m.stars) m.points = int32_t(pointsFor(mine.storage, m.stars));
    if (m.stars) {
        if (enemy) mine.beaten.push_back(enemy->userId);
        constexpr int32_t ofHeroes = -1;  // stands for a dead hero, in place of his barracks
        for (auto [yard, id] : raid.fallen) {
            if (yard != ofHeroes)
                loseSoldier(me, yard, uint16_t(id));
            else if (const Hero* hero = me.get<Heroes>().find(uint32_t(id)))
                startRecovery(me, *hero);
        }
    }
    // Stopping an attacker counts only if the battle has begun, and once for each defender.
    const bool wasStopped = enemy && std::ranges::count(mine.stoppedBy, enemy->userId);
    if (begun && enemy && !m.stars && !wasStopped) mine.stoppedBy.push_back(enemy->userId);
    if (begun && theirs && current.runs && (m.stars || !wasStopped))
        record(me.world, {.club = theirs->id,
                          .guest = me.userId,
                          .host = enemy->userId,
                          .when = now(),
                          .result = destroyed,
                          .points = uint32_t(m.points)});
    raid.fallen.clear();
    // An attack without a star is free, also if it was interrupted.
    if (begun && !m.stars && mine.used) --mine.used;
    return m;
}

bool finish(Account& me, const BattleEnd&) {
    if (!me.get<Raid>().ofClubs) return false;
    me.send(finishRaid(me));
    // Updates the season's window of all players in guilds, and with it the attacker's remaining attacks.
    for (Account* player : me.world.players())
        if (clubOf(*player)) sendInfo<MSG_RESP_CONSORTIA_BATTLE_INFO>(*player);
    return true;
}

// An attack counts from its beginning. If it wins no star, `finishRaid` takes that back.
void begin(Account& me) {
    if (me.get<Raid>().ofClubs) ++attacksOf(me).used;
}

bool finishUnreported(Account& me) {
    if (!me.get<Raid>().ofClubs) return false;
    finishRaid(me);
    return true;
}

void attackAgain(Account& me, int) { attacksOf(me).used = 0; }

}  // namespace

void InstallGuildBattle() {
    whenUsed(ClubTicket, attackAgain);
    whenBattleBegins(begin);
    onBattleEnd(finish);
    onBreakOff(finishUnreported);
    on(3100, sendTime);
    on(3102, [](Account& me) { sendInfo<MSG_RESP_CONSORTIA_BATTLE_INFO>(me); });
    on(3104, sendRanks<3105>);
    on(3106, sendMembers);
    on(attack);
    on(3112, payReward);
    on(3115, [](Account& me) { sendInfo<MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE>(me); });
    on(3117, sendRanks<3118>);
    on(3119, sendReports);
    atLogin([](Account& me) { me.get<ReportsTold>() = {}; });
    eachStep(work);
}

}  // namespace sample
