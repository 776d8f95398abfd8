// The world boss: a new one each day, whom all players fight together. Simulated players take part, too, so
// that his leader appears by the evening, and is beaten before midnight. This file has the totals, the
// rankings and the prizes. Battles and donations are in WorldBossFights.cpp, tricks in WorldBossTricks.cpp.
#include "server/WorldBoss.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Mail.h"
#include "server/TriesLeft.h"

namespace sample {

// --- What all players do together

namespace {

constexpr int Evening = 18 * Hour;
constexpr int Counting = Minute;       // from the end of an activity until its prizes can be collected
constexpr int LeaderLasts = 5 * Hour;  // how long simulated players alone take to beat the leader

bool isLeaderOpen(const WorldBoss& boss) {
    return isOver(boss, WBLegion) && isOver(boss, WBTrick) && isOver(boss, WBDonation);
}

// What the simulated players have done by this time of the day. By the evening it is enough to let the leader
// appear, even without real players.
double theirs(int activity, double time) {
    constexpr double atMidnight = 0.6;  // the part that simulated players have done when the day begins
    const double part =
        activity == WBLeader ? (time - Evening) / LeaderLasts : std::max(atMidnight, time / Evening);
    return double(ActivityTotals[activity]) * std::clamp(part, 0.0, 1.0);
}

}  // namespace

WorldBoss& bossOf(World& world) {
    WorldBoss& boss = world.sharedData().get<WorldBoss>();
    const int64_t day = today();
    const double time = double(engine::Time::calendar() % Day);
    const bool isNew = boss.day != day;
    if (isNew) boss = {.day = day};
    const double before = std::min(boss.seen, time);
    boss.seen = time;
    // Adds what the simulated players have done since the last call.
    for (int activity = 0; activity < WBActivities; ++activity)
        if (activity != WBLeader || isLeaderOpen(boss))
            addToTotal(boss, activity, theirs(activity, time) - (isNew ? 0 : theirs(activity, before)));
    return boss;
}

bool isOver(const WorldBoss& boss, int activity) { return boss.counted[size_t(activity)] > 0; }

void addToTotal(WorldBoss& boss, int activity, double amount) {
    const auto total = double(ActivityTotals[activity]);
    double& done = boss.done[size_t(activity)];
    done = std::min(done + amount, total);
    constexpr double rounding = 1;  // the most that may be missing, since the sum of many parts isn't exact
    if (done > total - rounding && !isOver(boss, activity))
        boss.counted[size_t(activity)] = now() + seconds(Counting);
}

const T_WB_Leader& leaderOn(int64_t day) {
    constexpr int leaders = 3;  // how many leaders the table has, with ids from 1
    return *tables().GetWorldBossLeaderRes(uint8_t(1 + day % leaders));
}

// --- What a player has done

namespace {

// Returns the player's result in an activity, by which he is ranked.
int64_t valueOf(const BossShare& share, int activity) {
    switch (WB_ActivityType(activity)) {
        case WBLegion: return share.legion;
        case WBTrick: return share.score;
        case WBDonation: return share.donation;
        case WBLeader: return share.leader;
    }
    return 0;
}

bool hasCollected(const BossShare& share, int activity) { return share.collected >> activity & 1; }

// Returns a simulated player's part of the total `done`. `place`: his rank among the simulated players; 0 is
// the best.
int64_t simulatedValue(double done, size_t place) {
    return int64_t(done) / BestOnesPart / int64_t(1 + place);
}

// The prizes for what a player has done. For donations `value` is the amount, and he gets all prizes up to
// it; else it is his place, and he gets the prize of that place.
std::vector<Goods> prizes(int activity, int64_t value) {
    std::vector<Goods> all;
    for (const T_WorldReward& band : tables().GetWorldRewardInfo(rewardTableOf(activity))->bands) {
        const bool isHis = activity == WBDonation ? band.from <= value : !band.to || band.to >= value;
        if (!isHis) continue;
        for (const T_WorldRewardItem& item : band.items)
            all.push_back({.type = RewardItem, .id = item.id, .amount = item.count});
        if (activity != WBDonation) break;
    }
    return all;
}

// Sends by mail the prizes of a past day that the player hasn't collected.
void sendUncollected(Account& me, const BossShare& share) {
    std::vector<Goods> all;
    for (int activity = 0; activity < WBActivities; ++activity) {
        const int64_t own = valueOf(share, activity);
        if (!own || hasCollected(share, activity)) continue;
        int64_t place = 1;  // his place in the final ranking: the total is reached by now
        for (size_t i = 0; i < World::simulatedPlayers().size(); ++i)
            place += simulatedValue(double(ActivityTotals[activity]), i) > own;
        const std::vector<Goods> won = prizes(activity, activity == WBDonation ? own : place);
        all.insert(all.end(), won.begin(), won.end());
    }
    if (!all.empty()) sendParcels(me, "The big one has gone. This is your share.", all);
}

}  // namespace

BossShare& shareOf(Account& me) {
    BossShare& share = me.get<BossShare>();
    const int64_t day = today();
    if (share.day == day) return share;
    const BossShare last = std::exchange(share, {.day = day});
    for (WB_ActivityType activity : {WBLegion, WBTrick, WBLeader})
        share.challenges[size_t(activity)] = tables().worldBossChallenges();
    if (last.day) sendUncollected(me, last);
    return share;
}

// --- Rankings

namespace {

struct Place {
    std::string name;
    int64_t value;
    bool isOwn;
};

// Returns an activity's ranking of today, the best player first.
std::vector<Place> ranks(Account& me, int activity) {
    std::vector<Place> all;
    const double done = bossOf(me.world).done[size_t(activity)];
    // None of the simulated players is best at everything: the strongest one leads the first activity's list,
    // the third strongest one the second list, and so on.
    const auto& players = World::simulatedPlayers();  // the strongest is the last
    const size_t count = players.size(), best = count - 1 - 2 * size_t(activity);
    for (size_t i = 0; i < count; ++i) {
        const PlayerStart& simulated = players[(best + count - i) % count];
        if (const int64_t value = simulatedValue(done, all.size()))
            all.push_back({me.world.find(simulated.userId)->get<Profile>().name, value, false});
    }
    if (const int64_t own = valueOf(shareOf(me), activity))
        all.push_back({me.get<Profile>().name, own, true});
    std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.value > b.value; });
    return all;
}

// Returns the player's rank from 1; 0 if he hasn't taken part.
int rankOf(Account& me, int activity) {
    const std::vector<Place> all = ranks(me, activity);
    const auto own = std::find_if(all.begin(), all.end(), [](const Place& place) { return place.isOwn; });
    return own == all.end() ? 0 : int(own - all.begin()) + 1;
}

void sendShare(Account& me) {
    const BossShare& share = shareOf(me);
    MSG_RESP_WORLDBOSS_SELF m{};
    m.leaderKills = share.kills;
    m.lastLegionDamage = share.lastLegion;
    m.legionDamage = share.legion;
    m.leaderDamage = share.leader;
    m.lastScore = share.lastScore;
    m.score = share.score;
    m.donation = share.donation;
    for (int activity = 0; activity < WBActivities; ++activity) m.rank[activity] = rankOf(me, activity);
    std::copy(share.donated.begin(), share.donated.end(), m.donated);
    m.collected = share.collected;
    std::copy(share.challenges.begin(), share.challenges.end(), m.challenges);
    me.send(m);
}

void sendRanks(Account& me, const MSG_REQUEST_WORLDBOSS_ACTIVITY& request) {
    if (request.activity >= uint32_t(WBActivities)) return;
    const auto activity = int(request.activity);
    const std::vector<Place> all = ranks(me, activity);
    MSG_RESP_WORLDBOSS_RANKINFO m{};
    m.activity = request.activity;
    m.ownValue = valueOf(shareOf(me), activity);
    m.ownRank = rankOf(me, activity);
    m.ownKills = shareOf(me).kills;
    m.total = int32_t(all.size());
    const int own = std::max(m.ownRank - 1, 0) / m.EntriesAPage;
    m.page = std::clamp(request.page < 0 ? own : request.page, 0, std::max(m.pages() - 1, 0));
    for (int i = m.page * m.EntriesAPage; i < m.total && m.count < m.EntriesAPage; ++i) {
        auto& entry = m.entries[m.count++];
        setText(entry.name, all[size_t(i)].name);
        entry.value = all[size_t(i)].value;
        entry.rank = uint32_t(i + 1);
        if (activity == WBLeader) entry.kills = uint16_t(entry.value / leaderOn(shareOf(me).day).HP);
    }
    me.send(m);
}

// --- Prizes

// Returns whether the player can take the prizes `won` now, or why he can't.
MSG_RESP_WORLDBOSS_GAINREWARD::Result mayTake(Account& me, int activity, const std::vector<ItemInfo>& won) {
    using Answer = MSG_RESP_WORLDBOSS_GAINREWARD;
    const WorldBoss& boss = bossOf(me.world);
    const BossShare& share = shareOf(me);
    if (!isOver(boss, activity)) return Answer::StillRuns;
    if (now() < boss.counted[size_t(activity)]) return Answer::StillCounted;
    if (hasCollected(share, activity)) return Answer::TakenAlready;
    if (!valueOf(share, activity)) return Answer::Failed;
    return hasRoomFor(me, won) ? Answer::Given : Answer::NoRoom;
}

void giveReward(Account& me, const MSG_REQUEST_WORLDBOSS_ACTIVITY& request) {
    if (request.activity >= uint32_t(WBActivities)) return;
    const auto activity = int(request.activity);
    BossShare& share = shareOf(me);
    const int64_t value = activity == WBDonation ? share.donation : rankOf(me, activity);
    std::vector<ItemInfo> won;
    for (const Goods& prize : prizes(activity, value))
        won.push_back({.id = uint16_t(prize.id), .count = uint16_t(prize.amount)});
    MSG_RESP_WORLDBOSS_GAINREWARD m{};
    m.result = mayTake(me, activity, won);
    if (m.result == m.Given) {
        share.collected = uint16_t(share.collected | 1 << activity);
        for (ItemInfo prize : won) put(me, prize.id, prize.count);
    }
    me.send(m);
}

// Gives the player more challenges for the tickets that he uses.
void addChallenges(Account& me, WB_ActivityType activity, int tickets) {
    BossShare& share = shareOf(me);
    uint8_t& left = share.challenges[size_t(activity)];
    left = uint8_t(std::min(left + tickets, 255));
    MSG_RESP_WORLDBOSS_CHALLENGENUM m{};
    m.legion = share.challenges[WBLegion];
    m.trick = share.challenges[WBTrick];
    m.leader = share.challenges[WBLeader];
    me.send(m);
}

}  // namespace

void sendTotals(Account& me) {
    const WorldBoss& boss = bossOf(me.world);
    const auto untilMidnight = uint32_t(Day - engine::Time::calendar() % Day);
    MSG_RESP_WORLDBOSS_INFO m{};
    m.isOpen = !isOver(boss, WBLeader);
    m.secondsToOpen = m.isOpen ? 0 : untilMidnight;
    m.leaderIsOpen = isLeaderOpen(boss);
    m.leader = uint8_t(leaderOn(boss.day).BossId);
    m.leaderSeconds = untilMidnight;
    for (int activity = 0; activity < WBActivities; ++activity) {
        const double done = boss.done[size_t(activity)];
        m.completed[activity] = isOver(boss, activity);
        m.rate[activity] = float(100 * done / double(ActivityTotals[activity]));
        m.rewardSeconds[activity] = uint32_t(secondsUntil(boss.counted[size_t(activity)]));
        if (const auto all = ranks(me, activity); !all.empty()) setText(m.best[activity], all[0].name);
    }
    me.send(m);
}

WB_Challenge::Result useChallenge(Account& me, int activity) {
    const WorldBoss& boss = bossOf(me.world);
    uint8_t& left = shareOf(me).challenges[size_t(activity)];
    if (isOver(boss, activity)) return WB_Challenge::Over;
    if (activity == WBLeader && !isLeaderOpen(boss)) return WB_Challenge::Closed;
    if (!left) return WB_Challenge::NoneLeft;
    --left;
    return WB_Challenge::Granted;
}

void InstallWorldBoss() {
    whenUsed(TrickTicket, [](Account& me, int count) { addChallenges(me, WBTrick, count); });
    whenUsed(FriendsTicket, [](Account& me, int count) { addChallenges(me, WBLegion, count); });
    whenUsed(GrumbleTicket, [](Account& me, int count) { addChallenges(me, WBLeader, count); });
    inTriesLeft([](Account& me, TriesLeft& m) { m.worldBoss = !isOver(bossOf(me.world), WBLeader); });
    const auto sendAll = [](Account& me) {
        sendShare(me);
        sendTotals(me);
    };
    atLogin(sendAll);
    on(numberOf<MSG_REQUEST_WORLDBOSS_INFO>, sendAll);
    on(MSG_REQUEST_WORLDBOSS_ACTIVITY::Ranking, sendRanks);
    on(MSG_REQUEST_WORLDBOSS_ACTIVITY::TakeReward, giveReward);
}

}  // namespace sample
