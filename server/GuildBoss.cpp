// The Grumbles that guilds fight together as bosses. All members can damage a boss; simulated members do it
// by themselves.
#include "server/GuildBoss.h"

#include <algorithm>
#include <set>

#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

constexpr int HalfHour = 30 * Minute, GettingUp = 5 * Minute, FirstBoss = 1;
constexpr double HelpEvery = 20;  // seconds

struct ClubBosses {  // by guild, in World::sharedData()
    std::map<int32_t, ClubBoss> all;
    auto fields() { return std::tie(all); }
};

}  // namespace

ClubBoss& bossOf(World& world, const Club& club) { return world.sharedData().get<ClubBosses>().all[club.id]; }

namespace {

int32_t rewardOf(const T_ConsortiaBoss& row, size_t rank) {
    return row.RankHonor.empty() ? 0 : row.RankHonor[std::min(rank, row.RankHonor.size() - 1)];
}

void tell(World& world, const Club& club, News::Kind kind, const std::string& name = {}) {
    News news{};
    news.kind = kind;
    ::setText(news.name, name);
    tellClub(world, club, news);
}

void come(World& world, Club& club, const T_ConsortiaBoss& row) {
    ClubBoss& boss = bossOf(world, club);
    boss.boss = row.ID;
    boss.isHere = true;
    boss.ends = now() + ms(row.Time);
    boss.nextHelp = now() + ms(HelpEvery);
    boss.damage.clear();
    boss.paid.clear();
    boss.hp.clear();
    for (const T_ConsortiaBossInfo& unit : row.heroes) boss.hp.push_back(unit.HP);
    club.season.boss = row.ID;
    tell(world, club, News::BossOpened);
}

// The day on which a player was last paid for a boss, by type of boss.
struct GrumblesFought {
    int64_t on[2] = {};
};

// Pays each member the reward for his rank, less what he has had for this boss. If a fight that is reported
// later lowers others' ranks, they give nothing back.
void payPlaces(World& world, ClubBoss& boss) {
    const T_ConsortiaBoss& row = *boss.row();
    const auto ranks = boss.ranks();
    for (size_t i = 0; i < ranks.size(); ++i) {
        int32_t& paid = boss.paid[ranks[i].first];
        const int32_t more = rewardOf(row, i) - paid;
        Account* member = world.find(ranks[i].first);
        if (!member || more <= 0) continue;
        int64_t& last = member->get<GrumblesFought>().on[row.Type - 1];
        // Today he was already paid by another guild.
        if (!paid && last == today()) continue;
        last = today();
        paid += more;
        earn(*member, row.RewardType == row.InRibbons ? Ribbons : Thanks, more);
    }
}

void leave(World& world, const Club& club) {
    ClubBoss& boss = bossOf(world, club);
    const T_ConsortiaBoss* row = boss.row();
    if (!std::exchange(boss.isHere, false) || !row) return;
    boss.doneOn[row->Type - 1] = today();
    boss.restingType = uint8_t(row->Type == ::GuildBoss::Single ? ::GuildBoss::Pair : ::GuildBoss::Single);
    boss.restEnds = now() + seconds(GettingUp);
    payPlaces(world, boss);
    const auto ranks = boss.ranks();
    // If the boss was beaten, the news name the member with the most damage.
    const bool beaten = !boss.health() && !ranks.empty();
    tell(world, club, News::BossOver, beaten ? world.find(ranks[0].first)->get<Profile>().name : "");
}

void sendInfo(Account& me) {  // message 2302
    const Club* club = clubOf(me);
    if (!club) return;
    const ClubBoss& boss = bossOf(me.world, *club);
    MSG_RESP_CONSORTIABOSSINFOEX m{};
    m.userId = me.userId;
    m.boss = boss.boss;
    m.seconds = boss.isHere ? secondsUntil(boss.ends) : 0;
    m.firstDone = boss.doneOn[0] == today();
    m.secondDone = boss.doneOn[1] == today();
    m.hpCount = uint8_t(std::min(boss.hp.size(), std::size(m.hp)));
    std::copy_n(boss.hp.begin(), m.hpCount, m.hp);
    m.onlyHP = m.hpCount ? m.hp[0] : 0;
    m.firstPlanned = boss.planned[0], m.firstSlot = boss.slot[0];
    m.secondPlanned = boss.planned[1], m.secondSlot = boss.slot[1];
    m.restingType = boss.restingType;
    m.restSeconds = uint32_t(secondsUntil(boss.restEnds));

    MSG_RESP_CONSORTIABOSSINFO_SELF own{};
    const auto ranks = boss.ranks();
    const T_ConsortiaBoss* row = boss.row();
    own.rank = uint16_t(ranks.size());
    own.rewardKind = row ? row->RewardType : uint8_t(T_ConsortiaBoss::InRibbons);
    for (size_t i = 0; i < ranks.size(); ++i) {
        const auto [userId, damage] = ranks[i];
        const uint32_t reward = row ? uint32_t(rewardOf(*row, i)) : 0;
        if (userId == me.userId) own.rank = uint16_t(i), own.damage = damage, own.reward = reward;
        if (i >= std::size(m.ranks)) continue;
        GuildBossRank& rank = m.ranks[m.rankCount++];
        setText(rank.name, me.world.find(userId)->get<Profile>().name);
        rank.userId = userId;
        rank.damage = damage;
        own.rewards[own.count++] = reward;
    }
    me.send(m);
    me.send(own);
}

void wake(Account& me, const MSG_REQUEST_OPENCONSORTIABOSS& request) {  // message 2282
    using Answer = MSG_CENTERSERVER_OPENCONSORTIABOSS;
    Club* club = clubOf(me);
    const T_ConsortiaBoss* row = tables().GetConsortiaBossInfo(uint8_t(request.boss));
    if (!club || !row) return;
    const ClubBoss& boss = bossOf(me.world, *club);
    const bool rests = boss.restingType == row->Type && now() < boss.restEnds;
    if (!isManager(club->find(me.userId)) || boss.isHere || rests || club->level + 1 < row->Level ||
        boss.doneOn[row->Type - 1] == today() || club->wealth < row->CostMoney)
        return me.send(Answer{{}, Answer::NotOpened});
    club->wealth -= row->CostMoney;
    me.send(Answer{{}, Answer::Opened});
    come(me.world, *club, *row);
}

void plan(Account& me, const MSG_REQUEST_CONSORTIABOSSSETTIME& request) {  // message 2305
    Club* club = clubOf(me);
    const T_ConsortiaBoss* row = tables().GetConsortiaBossInfo(request.boss);
    if (!club || !row) return;
    ClubBoss& boss = bossOf(me.world, *club);
    const int type = row->Type - 1, other = 1 - type;  // in the arrays of `ClubBoss`
    MSG_RESP_CONSORTIA_BOSS_SET_TIMEREX m{};
    if (!isManager(club->find(me.userId)) || club->level + 1 < row->Level) return;
    if (request.set && boss.planned[other] && boss.slot[other] == request.slot)
        m.result = m.SlotTaken;
    else
        boss.planned[type] = request.set ? row->ID : 0,
        boss.slot[type] = uint8_t(request.slot % (Day / HalfHour));
    me.send(m);
    sendInfo(me);
}

// A member's fight against the boss. It is won if the boss has fallen when it ends.
struct ClubBossFight {
    bool isWon = false;
    double bossEnds = 0;  // `ends` of this boss, which identifies him; 0: no fight
};

// After a fight a member has to rest, or pays to fight again at once. The client's own countdown starts a
// little later.
struct Tired {
    double of = 0,                        // the boss whom the member has fought, identified by his `ends`
        until = 0;                        // when the member has rested
    auto fields() { return std::tie(); }  // isn't saved
};
bool isTired(Account& me, const ClubBoss& boss) {
    const Tired& tired = me.get<Tired>();
    return tired.of == boss.ends && now() < tired.until && !ServerBattle::headlessGames;
}

// The bosses of a fight: as the client shows them, as the server simulates them, and where they are.
struct Opponents {
    MSG_RESP_ECTYPEHERO heroes{};
    Fighters fighters;
    Lair lair;
};
Opponents opponentsOf(const T_ConsortiaBoss& row, const ClubBoss& boss) {
    constexpr uint8_t skill = 1,  // level of the bosses' skills, from 0
        alone = 4,                // level of the platform for a single boss
        two = 24;                 // level of the platforms for two bosses
    constexpr int fogRoad = 5;
    Opponents all{.fighters = {}, .lair = {.map = fogRoad, .bosses = {}}};
    for (size_t i = 0; i < row.heroes.size(); ++i) {
        const T_ConsortiaBossInfo& spot = row.heroes[i];
        const auto level = uint8_t(10 * row.Level);
        const auto kind = uint16_t(spot.hero);
        all.heroes.heroes[all.heroes.count++] = {
            .kind = kind, .level = level, .id = uint8_t(i), .skillLevel = skill};
        all.fighters[uint32_t(i)] = {kind, level};
        all.lair.bosses.push_back(
            {.hero = {.kind = kind, .id = int32_t(i), .level = level, .skillLevel = skill + 1},
             .x = uint16_t(spot.PosX),
             .y = uint16_t(spot.PosY),
             .platform = boss.hp.size() > 1 ? two : alone,
             .hp = boss.hp[i],
             .maxHP = spot.HP});
    }
    return all;
}

template <bool Paid>
void enter(Account& me) {  // messages 2286, 2296
    const Club* club = clubOf(me);
    if (!club) return;
    const ClubBoss& boss = bossOf(me.world, *club);
    const T_ConsortiaBoss* row = boss.row();
    MSG_RESP_ENTERCONSORTIABOSS m{};
    m.boss = boss.boss;
    m.count = uint8_t(boss.hp.size());
    if (!row || !boss.isHere || ((Paid || isTired(me, boss)) && !pay(me, GuildWealth, row->Pay)))
        return me.send(m, m.hp, m.count);
    Opponents bosses = opponentsOf(*row, boss);
    startBattle(me, {.practice = true}, {}, std::move(bosses.fighters));
    me.get<ClubBossFight>().bossEnds = boss.ends;
    sendChosenHeroes(me);
    std::set<int> families;
    std::erase_if(me.get<Raid>().allowedHeroes,
                  [&](uint8_t hero) { return !heroForTeam(me, hero, families); });
    attackLair(me, bosses.lair, StateGuildBoss, tables().guildSpells());
    me.send(bosses.heroes, bosses.heroes.heroes, bosses.heroes.count);
    std::copy(boss.hp.begin(), boss.hp.end(), m.hp);
    m.onlyHP = m.hp[0];
    me.send(m, m.hp, m.count);
}

// Takes damage from the boss's HP. For a member's rank all of his damage counts, even if others have left the
// boss fewer HP.
void hurt(ClubBoss& boss, int64_t userId, size_t unit, int32_t damage) {
    if (unit >= boss.hp.size()) return;
    damage = std::clamp(damage, 0, boss.row()->heroes[unit].HP);
    if (boss.isHere) boss.hp[unit] -= std::min(damage, boss.hp[unit]);
    if (damage) boss.damage[userId] += uint32_t(damage);
}

// Counts the damage of a member's fight, also if the boss has fallen or left meanwhile.
void takeDamage(Account& me) {
    const Club* club = clubOf(me);
    ClubBossFight& fight = me.get<ClubBossFight>();
    if (!club || !fight.bossEnds) return;
    ClubBoss& boss = bossOf(me.world, *club);
    const ServerBattle* seen = fight.bossEnds == boss.ends ? takeBossFight(me) : nullptr;
    if (!seen) return;
    constexpr int rest = 12;
    me.get<Tired>() = {boss.ends, now() + seconds(rest)};
    for (size_t i = 0; i < boss.hp.size(); ++i)
        hurt(boss, me.userId, i, int32_t(seen->damageTo(uint16_t(i))));
    fight.isWon = !boss.health();
    if (!boss.isHere)
        payPlaces(me.world, boss);
    else if (fight.isWon)
        leave(me.world, *club);
}

// Makes a member's result a victory if the boss has fallen, also by the damage of others.
void praise(Account& me, const Raid&, MSG_RESP_FINISHBATTLE& m) {
    if (std::exchange(me.get<ClubBossFight>().isWon, false)) m.result = raidResult(100, true);
}

// Lets a simulated member damage the boss. Until the boss leaves, simulated members take half of his HP at
// most.
void help(World& world, Club& club, ClubBoss& boss) {
    boss.nextHelp += ms(HelpEvery);
    const ClubMember& member = club.members[size_t(boss.nextHelp / ms(HelpEvery)) % club.members.size()];
    if (!isSimulated(member.userId)) return;
    const size_t unit = boss.hp[0] ? 0 : 1;
    if (unit < boss.hp.size()) hurt(boss, member.userId, unit, boss.row()->HP / 180);
    if (!boss.health()) leave(world, club);
}

void work(Account& me) {
    Club* club = clubOf(me);
    if (!club) return;
    ClubBoss& boss = bossOf(me.world, *club);
    if (boss.isHere) {
        // Simulated members have gone on while the player was away.
        while (boss.isHere && std::min(now(), boss.ends) >= boss.nextHelp) help(me.world, *club, boss);
        if (now() >= boss.ends) leave(me.world, *club);
        return;
    }
    const int64_t slot = engine::Time::calendar() % Day / HalfHour;
    for (int type = 0; type < 2; ++type) {
        if (boss.doneOn[type] == today()) continue;
        // A simulated leader wakes the first boss as soon as a player of the guild is online.
        const bool bySimulated = type == 0 && isSimulated(club->leader()->userId);
        const uint8_t next = bySimulated               ? uint8_t(FirstBoss)
                             : boss.slot[type] == slot ? boss.planned[type]
                                                       : 0;
        const T_ConsortiaBoss* row = next ? tables().GetConsortiaBossInfo(next) : nullptr;
        if (!row || club->wealth < row->CostMoney) continue;
        club->wealth -= row->CostMoney;
        return come(me.world, *club, *row);
    }
}

}  // namespace

bool hasBoss(World& world, const Club& club) { return bossOf(world, club).isHere; }

void markFoughtBosses(Account& founder, const Club& club) {
    std::ranges::copy(founder.get<GrumblesFought>().on, bossOf(founder.world, club).doneOn);
}

void InstallGuildBoss() {
    deleteWithGuild(&ClubBosses::all);
    on(wake);
    on(2286, enter<false>);
    on(2296, enter<true>);
    on(2302, sendInfo);
    on(+[](Account& me, const MSG_REQUEST_ATTACKCONSORTIABOSSHPEX&) { takeDamage(me); });
    beforeNextBattle([](Account& me) { me.get<ClubBossFight>() = {}; });
    inRaidReport(praise);
    on(plan);
    eachStep(work);
}

}  // namespace sample
