// The Grumbles that guilds fight together as bosses. All members can damage a boss; simulated members do it
// by themselves.
#include "server/GuildBoss.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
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

constexpr double HelpEvery = 20;    // seconds between two fights of simulated members
constexpr uint8_t EasiestBoss = 1;  // id of the easiest boss

struct ClubBosses {  // by guild, in World::sharedData()
    std::map<int32_t, ClubBoss> all;
    auto fields() { return std::tie(all); }
};

}  // namespace

ClubBoss& bossOf(World& world, const Club& club) { return world.sharedData().get<ClubBosses>().all[club.id]; }

namespace {

// Returns the place of a type of boss in arrays that have a value for each type.
size_t indexOf(uint8_t type) { return size_t(type - ::GuildBoss::Single); }

// `rank` counts from 0.
int32_t rewardOf(const T_ConsortiaBoss& row, size_t rank) {
    return row.RankHonor.empty() ? 0 : row.RankHonor[std::min(rank, row.RankHonor.size() - 1)];
}

// `name`: for `BossOver`, the member who has done the most damage to a beaten boss.
void tell(World& world, const Club& club, News::Kind kind, const std::string& name = {}) {
    News news{};
    news.kind = kind;
    ::setText(news.name, name);
    tellClub(world, club, news);
}

// Takes the boss's price from the guild's wealth, and lets him come. The caller has to check the price.
void startBoss(World& world, Club& club, const T_ConsortiaBoss& row) {
    club.wealth -= row.CostMoney;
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
void payRanks(World& world, ClubBoss& boss) {
    const T_ConsortiaBoss& row = *boss.row();
    const auto ranks = boss.ranks();
    for (size_t rank = 0; rank < ranks.size(); ++rank) {
        const int64_t userId = ranks[rank].first;
        int32_t& paid = boss.paid[userId];
        const int32_t due = rewardOf(row, rank) - paid;
        Account* member = world.find(userId);
        if (!member || due <= 0) continue;
        int64_t& lastPaid = member->get<GrumblesFought>().on[indexOf(row.Type)];
        if (!paid && lastPaid == today()) continue;  // another guild has paid the member today
        lastPaid = today();
        paid += due;
        earn(*member, row.RewardType == row.InRibbons ? Ribbons : Thanks, due);
    }
}

// Ends the fight against a boss who is beaten, or whose time is over.
void endBoss(World& world, const Club& club) {
    ClubBoss& boss = bossOf(world, club);
    const T_ConsortiaBoss* row = boss.row();
    if (!std::exchange(boss.isHere, false) || !row) return;
    boss.doneOn[indexOf(row->Type)] = today();
    boss.restingType = uint8_t(row->Type == ::GuildBoss::Single ? ::GuildBoss::Pair : ::GuildBoss::Single);
    boss.restEnds = now() + seconds(::GuildBoss::BossPause);
    payRanks(world, boss);
    const auto ranks = boss.ranks();
    const bool beaten = !boss.health() && !ranks.empty();
    tell(world, club, News::BossOver, beaten ? world.find(ranks[0].first)->get<Profile>().name : "");
}

// Returns the player's own rank, and the rewards of the first ranks.
MSG_RESP_CONSORTIABOSSINFO_SELF ownRank(const Account& me, const ClubBoss& boss) {
    MSG_RESP_CONSORTIABOSSINFO_SELF m{};
    const auto ranks = boss.ranks();
    const T_ConsortiaBoss* row = boss.row();
    m.rank = uint16_t(ranks.size());  // for a member without damage: behind all others
    m.rewardKind = row ? row->RewardType : uint8_t(T_ConsortiaBoss::InRibbons);
    for (size_t rank = 0; rank < ranks.size(); ++rank) {
        const auto [userId, damage] = ranks[rank];
        const uint32_t reward = row ? uint32_t(rewardOf(*row, rank)) : 0;
        if (userId == me.userId) {
            m.rank = uint16_t(rank);
            m.damage = damage;
            m.reward = reward;
        }
        if (rank < std::size(m.rewards)) m.rewards[m.count++] = reward;
    }
    return m;
}

void sendInfo(Account& me) {  // message 2302
    const Club* club = clubOf(me);
    if (!club) return;
    const ClubBoss& boss = bossOf(me.world, *club);
    const size_t single = indexOf(::GuildBoss::Single), pair = indexOf(::GuildBoss::Pair);
    MSG_RESP_CONSORTIABOSSINFOEX m{};
    m.userId = me.userId;
    m.boss = boss.boss;
    m.seconds = boss.isHere ? secondsUntil(boss.ends) : 0;
    m.firstDone = boss.doneOn[single] == today();
    m.secondDone = boss.doneOn[pair] == today();
    m.hpCount = uint8_t(std::min(boss.hp.size(), std::size(m.hp)));
    std::copy_n(boss.hp.begin(), m.hpCount, m.hp);
    m.onlyHP = m.hpCount ? m.hp[0] : 0;
    m.firstPlanned = boss.planned[single];
    m.firstSlot = boss.slot[single];
    m.secondPlanned = boss.planned[pair];
    m.secondSlot = boss.slot[pair];
    m.restingType = boss.restingType;
    m.restSeconds = uint32_t(secondsUntil(boss.restEnds));
    for (const auto& [userId, damage] : boss.ranks()) {
        if (m.rankCount == std::size(m.ranks)) break;
        GuildBossRank& rank = m.ranks[m.rankCount++];
        setText(rank.name, me.world.find(userId)->get<Profile>().name);
        rank.userId = userId;
        rank.damage = damage;
    }
    me.send(m);
    me.send(ownRank(me, boss));
}

bool mayWake(Account& me, Club& club, const T_ConsortiaBoss& row) {
    const ClubBoss& boss = bossOf(me.world, club);
    const bool rests = boss.restingType == row.Type && now() < boss.restEnds;
    if (boss.isHere || rests || boss.doneOn[indexOf(row.Type)] == today()) return false;
    return isManager(club.find(me.userId)) && row.comesTo(club.level) && club.wealth >= row.CostMoney;
}

void wake(Account& me, const MSG_REQUEST_OPENCONSORTIABOSS& request) {  // message 2282
    using Answer = MSG_CENTERSERVER_OPENCONSORTIABOSS;
    Club* club = clubOf(me);
    const T_ConsortiaBoss* row = tables().GetConsortiaBossInfo(uint8_t(request.boss));
    if (!club || !row) return;
    if (!mayWake(me, *club, *row)) return me.send(Answer{{}, Answer::NotOpened});
    me.send(Answer{{}, Answer::Opened});
    startBoss(me.world, *club, *row);
}

// Sets the half hour in which a boss wakes up by himself every day, or cancels it.
void plan(Account& me, const MSG_REQUEST_CONSORTIABOSSSETTIME& request) {  // message 2305
    Club* club = clubOf(me);
    const T_ConsortiaBoss* row = tables().GetConsortiaBossInfo(request.boss);
    if (!club || !row || !isManager(club->find(me.userId)) || !row->comesTo(club->level)) return;
    ClubBoss& boss = bossOf(me.world, *club);
    const size_t type = indexOf(row->Type), otherType = 1 - type;
    MSG_RESP_CONSORTIA_BOSS_SET_TIMEREX m{};
    if (request.set && boss.planned[otherType] && boss.slot[otherType] == request.slot) {
        m.result = m.SlotTaken;
    } else {
        boss.planned[type] = request.set ? row->ID : 0;
        boss.slot[type] = uint8_t(request.slot % ::GuildBoss::SlotsADay);
    }
    me.send(m);
    sendInfo(me);
}

// --- Fights

// A member's fight against the boss. It is won if the boss has fallen when it ends.
struct ClubBossFight {
    bool isWon = false;
    double bossEnds = 0;  // `ends` of this boss, which identifies him; 0: no fight
};

// After a fight a member has to rest, or pays to fight again at once. The client's own countdown starts a
// little later.
struct Tired {
    double of = 0;                        // `ends` of the boss whom the member has fought
    double until = 0;                     // when the member has rested
    auto fields() { return std::tie(); }  // isn't saved
};
bool isTired(Account& me, const ClubBoss& boss) {
    // Games without a window set their own clocks, so the server can't check the pause.
    if (ServerBattle::headlessGames) return false;
    const Tired& tired = me.get<Tired>();
    return tired.of == boss.ends && now() < tired.until;
}

// The bosses of a fight: as the client shows them, as the server simulates them, and where they are.
struct Opponents {
    MSG_RESP_ECTYPEHERO heroes{};
    Fighters fighters;
    Lair lair;
};
Opponents opponentsOf(const T_ConsortiaBoss& row, const ClubBoss& boss) {
    constexpr uint8_t skill = 1;  // level of the bosses' skills, from 0; in `HeroSpec` from 1
    constexpr uint8_t forSingle = 4, forPair = 24;  // levels of the platforms on which the bosses are
    Opponents all{.fighters = {}, .lair = {.map = Maps::FogRoad, .bosses = {}}};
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
             .platform = boss.hp.size() > 1 ? forPair : forSingle,
             .hp = boss.hp[i],
             .maxHP = spot.HP});
    }
    return all;
}

// Whether the member can fight the boss now. Takes his payment if he is tired, or has requested to pay.
bool mayFight(Account& me, const ClubBoss& boss, bool pays) {
    const T_ConsortiaBoss* row = boss.row();
    if (!row || !boss.isHere) return false;
    return (!pays && !isTired(me, boss)) || pay(me, GuildWealth, row->Pay);
}

// Begins a member's fight. An answer without HP refuses it: for the client the boss has left.
template <bool Pays>
void enter(Account& me) {  // messages 2286, 2296
    const Club* club = clubOf(me);
    MSG_RESP_ENTERCONSORTIABOSS m{};
    if (!club) return me.send(m, m.hp, m.count);  // the player was just removed from his guild
    const ClubBoss& boss = bossOf(me.world, *club);
    m.boss = boss.boss;
    m.count = uint8_t(boss.hp.size());
    if (!mayFight(me, boss, Pays)) return me.send(m, m.hp, m.count);
    Opponents bosses = opponentsOf(*boss.row(), boss);
    startBattle(me, {.practice = true}, {}, std::move(bosses.fighters));
    me.get<ClubBossFight>().bossEnds = boss.ends;
    sendChosenHeroes(me);
    attackLair(me, bosses.lair, StateGuildBoss, tables().guildSpells());
    me.send(bosses.heroes, bosses.heroes.heroes, bosses.heroes.count);
    std::copy(boss.hp.begin(), boss.hp.end(), m.hp);
    m.onlyHP = m.hp[0];
    me.send(m, m.hp, m.count);
}

// Takes damage from the HP of a boss; `unit` is his place in `hp`. For a member's rank all of his damage
// counts, even if others have left the boss fewer HP.
void hurt(ClubBoss& boss, int64_t userId, size_t unit, int32_t damage) {
    if (unit >= boss.hp.size()) return;
    damage = std::clamp(damage, 0, boss.row()->heroes[unit].HP);
    if (boss.isHere) boss.hp[unit] -= std::min(damage, boss.hp[unit]);
    if (damage) boss.damage[userId] += uint32_t(damage);
}

// Counts the damage of a member's fight, also if the boss has fallen or left meanwhile.
void finishFight(Account& me, const MSG_REQUEST_ATTACKCONSORTIABOSSHPEX&) {  // message 2304
    const Club* club = clubOf(me);
    ClubBossFight& fight = me.get<ClubBossFight>();
    if (!club || !fight.bossEnds) return;
    ClubBoss& boss = bossOf(me.world, *club);
    if (fight.bossEnds != boss.ends) return;  // another boss has come
    const ServerBattle* battle = takeBossFight(me);
    if (!battle) return;
    constexpr int earlier = 3;  // seconds, so that this rest surely ends before the client's countdown
    me.get<Tired>() = {boss.ends, now() + seconds(::GuildBoss::AttackRest - earlier)};
    for (size_t i = 0; i < boss.hp.size(); ++i)
        hurt(boss, me.userId, i, int32_t(battle->damageTo(uint16_t(i))));
    fight.isWon = !boss.health();
    if (!boss.isHere)
        payRanks(me.world, boss);
    else if (fight.isWon)
        endBoss(me.world, *club);
}

// Makes a member's result a victory if the boss has fallen, also by the damage of others.
void reportVictory(Account& me, const Raid&, MSG_RESP_FINISHBATTLE& m) {
    constexpr bool lampFell = true;
    if (std::exchange(me.get<ClubBossFight>().isWon, false)) m.result = raidResult(100, lampFell);
}

// --- What happens by itself

// Lets a simulated member damage the boss. Until the boss leaves, simulated members take half of his HP at
// most.
void help(World& world, Club& club, ClubBoss& boss) {
    boss.nextHelp += ms(HelpEvery);
    const auto turn = size_t(boss.nextHelp / ms(HelpEvery));
    const ClubMember& member = club.members[turn % club.members.size()];
    if (!isSimulated(member.userId)) return;
    const size_t unit = boss.hp[0] ? 0 : 1;  // the first boss; once he is beaten, the second one of a pair
    hurt(boss, member.userId, unit, boss.row()->HP / 180);
    if (!boss.health()) endBoss(world, club);
}

// Returns the boss of this type who wakes up now; null: none.
const T_ConsortiaBoss* dueBoss(const ClubBoss& boss, Club& club, ::GuildBoss::Type type) {
    const size_t index = indexOf(type);
    if (boss.doneOn[index] == today()) return nullptr;
    uint8_t next = 0;
    if (boss.slot[index] == engine::Time::calendar() % Day / ::GuildBoss::SlotSeconds)
        next = boss.planned[index];
    // A simulated leader wakes the first boss as soon as a player of the guild is online.
    if (type == ::GuildBoss::Single && isSimulated(club.leader()->userId)) next = EasiestBoss;
    const T_ConsortiaBoss* row = next ? tables().GetConsortiaBossInfo(next) : nullptr;
    return row && club.wealth >= row->CostMoney ? row : nullptr;
}

void work(Account& me) {
    Club* club = clubOf(me);
    if (!club) return;
    ClubBoss& boss = bossOf(me.world, *club);
    if (boss.isHere) {
        // Simulated members have gone on while the player was away.
        while (boss.isHere && std::min(now(), boss.ends) >= boss.nextHelp) help(me.world, *club, boss);
        if (now() >= boss.ends) endBoss(me.world, *club);
        return;
    }
    for (const auto type : {::GuildBoss::Single, ::GuildBoss::Pair})
        if (const T_ConsortiaBoss* row = dueBoss(boss, *club, type)) return startBoss(me.world, *club, *row);
}

}  // namespace

bool hasBoss(World& world, const Club& club) { return bossOf(world, club).isHere; }

void markFoughtBosses(Account& founder, const Club& club) {
    std::ranges::copy(founder.get<GrumblesFought>().on, bossOf(founder.world, club).doneOn);
}

void InstallGuildBoss() {
    deleteWithGuild(&ClubBosses::all);
    on(wake);
    constexpr bool pays = true;
    on(2286, enter<!pays>);
    on(2296, enter<pays>);
    on(2302, sendInfo);
    on(finishFight);
    beforeNextBattle([](Account& me) { me.get<ClubBossFight>() = {}; });
    inRaidReport(reportVictory);
    on(plan);
    eachStep(work);
}

}  // namespace sample
