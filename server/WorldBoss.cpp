// The world boss: a new one each day, whom all players fight together. Simulated players take part, too, so
// that his leader appears by the evening, and is beaten before midnight. The players' battles are in
// WorldBossFights.cpp, their tricks in WorldBossTricks.cpp.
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
    constexpr double atMidnight = 0.6;  // the part that they have done when the day begins
    const double part =
        activity == WBLeader ? (time - Evening) / LeaderLasts : std::max(atMidnight, time / Evening);
    return double(ActivityTotals[activity]) * std::clamp(part, 0.0, 1.0);
}

}  // namespace

WorldBoss& bossOf(World& world) {
    WorldBoss& boss = world.sharedData().get<WorldBoss>();
    const int64_t day = today();
    const double time = double(engine::Time::calendar() % Day);
    const bool begins = boss.day != day;
    if (begins) boss = {.day = day};
    const double before = std::min(std::exchange(boss.seen, time), time);
    for (int activity = 0; activity < WBActivities; ++activity)
        if (activity != WBLeader || isLeaderOpen(boss))
            addDamage(boss, activity, theirs(activity, time) - (begins ? 0 : theirs(activity, before)));
    return boss;
}

bool isOver(const WorldBoss& boss, int activity) { return boss.counted[size_t(activity)] > 0; }

void addDamage(WorldBoss& boss, int activity, double amount) {
    double& done = boss.done[size_t(activity)];
    done = std::min(done + amount, double(ActivityTotals[activity]));
    // The sum of many parts isn't exact, so almost the total is enough.
    if (done > double(ActivityTotals[activity]) - 1 && !isOver(boss, activity))
        boss.counted[size_t(activity)] = now() + seconds(Counting);
}

const T_WB_Leader& leaderOn(int64_t day) { return *tables().GetWorldBossLeaderRes(uint8_t(1 + day % 3)); }

namespace {

int64_t valueOf(const BossShare& share, int activity) {
    switch (WB_ActivityType(activity)) {
        case WBLegion: return share.legion;
        case WBTrick: return share.score;
        case WBDonation: return share.donation;
        case WBLeader: return share.leader;
    }
    return 0;
}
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
            all.push_back({RewardItem, int32_t(item.id), int32_t(item.count)});
        if (activity != WBDonation) break;
    }
    return all;
}

// Sends by mail the prizes of a past day that the player hasn't collected.
void sendUncollected(Account& me, const BossShare& share) {
    std::vector<Goods> all;
    for (int activity = 0; activity < WBActivities; ++activity) {
        const int64_t own = valueOf(share, activity);
        if (!own || share.collected >> activity & 1) continue;
        int64_t place = 1;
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
    const int64_t day = engine::Time::calendar() / Day;
    const uint8_t tries = tables().worldBossChallenges();
    if (share.day == day) return share;
    const BossShare last = std::exchange(share, {.day = day});
    for (WB_ActivityType activity : {WBLegion, WBTrick, WBLeader}) share.challenges[size_t(activity)] = tries;
    if (last.day) sendUncollected(me, last);
    return share;
}

namespace {

struct Place {
    std::string name;
    int64_t value;
    bool isOwn;
};
std::vector<Place> ranks(Account& me, int activity) {
    std::vector<Place> all;
    const double done = bossOf(me.world).done[size_t(activity)];
    // Each activity's list begins with another simulated player, so that none of them is best at everything.
    const auto& players = World::simulatedPlayers();
    const size_t best = 2 * players.size() - 1 - size_t(2 * activity);
    for (size_t i = 0; i < players.size(); ++i) {
        const PlayerStart& simulated = players[(best - i) % players.size()];
        if (const int64_t value = simulatedValue(done, all.size()))
            all.push_back({me.world.find(simulated.userId)->get<Profile>().name, value, false});
    }
    if (const int64_t own = valueOf(shareOf(me), activity))
        all.push_back({me.get<Profile>().name, own, true});
    std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.value > b.value; });
    return all;
}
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

void sendRanks(Account& me, const MSG_REQUEST_WORLDBOSS_ACTIVITY& request) {  // message 3318
    if (request.activity >= uint32_t(WBActivities)) return;
    const auto activity = int(request.activity);
    const std::vector<Place> all = ranks(me, activity);
    MSG_RESP_WORLDBOSS_RANKINFO m{};
    m.activity = request.activity;
    const int64_t life = activity == WBLeader ? leaderOn(shareOf(me).day).HP : INT64_MAX;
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
        entry.kills = uint16_t(all[size_t(i)].value / life);
    }
    me.send(m);
}

void giveReward(Account& me, const MSG_REQUEST_WORLDBOSS_ACTIVITY& request) {  // message 3320
    const auto activity = int(request.activity);
    if (request.activity >= uint32_t(WBActivities)) return;
    const WorldBoss& boss = bossOf(me.world);
    BossShare& share = shareOf(me);
    std::vector<ItemInfo> won;
    for (const Goods& prize :
         prizes(activity, activity == WBDonation ? share.donation : rankOf(me, activity)))
        won.push_back({uint16_t(prize.id), uint16_t(prize.amount)});
    MSG_RESP_WORLDBOSS_GAINREWARD m{};
    m.result = !isOver(boss, activity)                  ? m.StillRuns
               : now() < boss.counted[request.activity] ? m.StillCounted
               : share.collected >> activity & 1        ? m.TakenAlready
               : !valueOf(share, activity)              ? m.Failed
               : !hasRoomFor(me, won)                   ? m.NoRoom
                                                        : m.Given;
    if (m.result == m.Given) {
        share.collected = uint16_t(share.collected | 1 << activity);
        for (ItemInfo prize : won) put(me, prize.id, prize.count);
    }
    me.send(m);
}

template <WB_ActivityType Activity>
void challengeAgain(Account& me, int times) {
    BossShare& share = shareOf(me);
    uint8_t& left = share.challenges[Activity];
    left = uint8_t(std::min(left + times, 255));
    MSG_RESP_WORLDBOSS_CHALLENGENUM m{};
    m.legion = share.challenges[WBLegion];
    m.trick = share.challenges[WBTrick];
    m.leader = share.challenges[WBLeader];
    me.send(m);
}

}  // namespace

void tellBoss(Account& me) {
    const WorldBoss& boss = bossOf(me.world);
    MSG_RESP_WORLDBOSS_INFO m{};
    m.isOpen = !isOver(boss, WBLeader);
    m.secondsToOpen = m.isOpen ? 0 : uint32_t(Day - engine::Time::calendar() % Day);
    m.leaderIsOpen = isLeaderOpen(boss);
    m.leader = uint8_t(leaderOn(boss.day).BossId);
    m.leaderSeconds = uint32_t(Day - engine::Time::calendar() % Day);
    for (int activity = 0; activity < WBActivities; ++activity) {
        const double done = boss.done[size_t(activity)];
        m.completed[activity] = isOver(boss, activity);
        m.rate[activity] = float(100 * done / double(ActivityTotals[activity]));
        m.rewardSeconds[activity] = uint32_t(secondsUntil(boss.counted[size_t(activity)]));
        if (const auto all = ranks(me, activity); !all.empty()) setText(m.best[activity], all[0].name);
    }
    me.send(m);
}

uint8_t challenge(Account& me, int activity) {
    const WorldBoss& boss = bossOf(me.world);
    uint8_t& left = shareOf(me).challenges[size_t(activity)];
    if (isOver(boss, activity)) return WB_Challenge::Over;
    if (activity == WBLeader && !isLeaderOpen(boss)) return WB_Challenge::Closed;
    if (!left) return WB_Challenge::NoneLeft;
    --left;
    return WB_Challenge::Granted;
}

void InstallWorldBoss() {
    whenUsed(TrickTicket, challengeAgain<WBTrick>);
    whenUsed(FriendsTicket, challengeAgain<WBLegion>);
    whenUsed(GrumbleTicket, challengeAgain<WBLeader>);
    inTriesLeft([](Account& me, TriesLeft& m) { m.worldBoss = !isOver(bossOf(me.world), WBLeader); });
    const auto tell = [](Account& me) {
        sendShare(me);
        tellBoss(me);
    };
    atLogin(tell);
    on(3300, tell);
    on(3318, sendRanks);
    on(3320, giveReward);
}

}  // namespace sample
