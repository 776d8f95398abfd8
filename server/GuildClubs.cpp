// The guilds that exist when the servers start for the first time.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/Guild.h"

namespace sample {

namespace {

// A guild with which the servers start. Its `villagers` are taken in order from all simulated ones, so that
// none is in two guilds.
struct Founded {
    FirstClub id;  // ascending
    const char *name, *notice;
    int64_t leader;
    uint8_t leaderAway = 0;             // days; if any, the members vote for another leader
    std::vector<int64_t> friends = {};  // the first is the vice leader
    int villagers;
    uint8_t banner, level = 0;
    int32_t neededPower = 0, wealth;
    bool asksFirst = false;  // see Club::asksFirst
    int32_t postCost = 0;    // what the guild paid for its call for members; 0: no call
    GuildSeason season = {};
};

const Founded founded[] = {
    {.id = SoupClub,
     .name = "Evening Soup Club",
     .notice = "Soup at eight, bring a bowl. Wipe your feet first. The good spoons are counted.",
     .leader = FirstSimulated + 5,  // Nan Teasel
     .friends = {FirstSimulated + 1, FirstSimulated + 2, FirstSimulated + 3, FirstSimulated},
     .villagers = 19,
     .banner = 37,
     .level = 1,
     .neededPower = 500,
     .wealth = 12'400,
     .postCost = 350,
     .season = {.boss = 1,
                .battleScore = 1'840,
                .territoryScore = 620,
                .territoryRank = 3,
                .battleRank = 2,
                .flameRank = 4}},
    {.id = DraughtExcluders,
     .name = "Draught Excluders",
     .notice = "We sit in front of doors. Strong knees wanted.",
     .leader = FirstSimulated + 8,  // Sir Puddle
     .villagers = 12,
     .banner = 5,
     .level = 3,
     .neededPower = 30'000,
     .wealth = 58'900,
     .season = {.boss = 5,
                .battleScore = 3'120,
                .territoryScore = 1'400,
                .territoryRank = 1,
                .battleRank = 1,
                .flameRank = 1}},
    {.id = UmbrellaSociety,
     .name = "Umbrella Society",
     .notice = "All hooks in the hall are taken.",
     .leader = FirstSimulated + 7,  // Petronella
     .friends = {FirstSimulated + 4},
     .villagers = 18,
     .banner = 39,
     .neededPower = 2'000,
     .wealth = 9'150,
     .season = {.territoryScore = 310, .territoryRank = 5}},
    {.id = MothAndCandle,
     .name = "Moth and Candle",
     .notice = "New faces knock twice. We talk about them over cake, and there is a lot of cake.",
     .leader = FirstSimulated + 6,  // Hubert
     .leaderAway = 12,
     .villagers = 6,
     .banner = 41,
     .neededPower = 8'000,
     .wealth = 4'300,
     .asksFirst = true,
     .postCost = 350,
     .season = {.boss = 2, .battleScore = 960, .battleRank = 4, .flameRank = 6}},
    {.id = PanLidChoir,
     .name = "Pan Lid Choir",
     .notice = "Loud, and sorry about it.",
     .leader = FirstVillager + 58,
     .villagers = 1,
     .banner = 44,
     .wealth = 350,
     .postCost = 500},
};

// Returns the first entry that fits, or null.
template <class Entry, class Fits>
Entry* findIf(std::vector<Entry>& all, Fits fits) {
    const auto found = std::ranges::find_if(all, fits);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace

// What the members have contributed, and how long villagers are away, is made up so that members differ.
Clubs::Clubs(Account&) {
    int64_t villager = FirstVillager;
    for (const Founded& row : founded) {
        Club club;
        club.id = lastId = row.id;
        club.name = row.name;
        club.notice = row.notice;
        club.banner = row.banner;
        club.level = row.level;
        club.neededPower = row.neededPower;
        club.wealth = row.wealth;
        club.season = row.season;
        club.asksFirst = row.asksFirst;
        club.members.push_back(
            {.userId = row.leader, .contribution = 2'600, .job = JobLeader, .daysAway = row.leaderAway});
        for (int64_t friendly : row.friends)
            club.members.push_back({.userId = friendly,
                                    .contribution = int32_t(1'400 - 90 * club.members.size()),
                                    .job = friendly == row.friends[0] ? JobVice : JobNone});
        for (int i = 0; i < row.villagers; ++i, ++villager)
            club.members.push_back({.userId = villager,
                                    .contribution = (row.villagers - i) * 37 % 900,
                                    .daysAway = uint8_t(i % 7)});
        if (row.leaderAway) club.beginVote(now() + ms(Day));
        if (row.postCost) {
            club.postEnds = now() + ms(3 * Day);
            club.postCost = row.postCost;
            club.postUnchecked = !row.asksFirst;
        }
        all.push_back(std::move(club));
    }
}

// Starts a vote about the leader. Simulated members vote at once, for one of two candidates; players vote
// themselves.
void Club::beginVote(double ends) {
    voteEnds = ends;
    std::vector<int64_t> others;
    for (const ClubMember& member : members)
        if (member.job != JobLeader) others.push_back(member.userId);
    // Each simulated member votes for one of the first two members besides the leader.
    const size_t candidates = std::min<size_t>(others.size(), 2);
    for (size_t i = 0; i < others.size(); ++i)
        if (isSimulated(others[i])) votes[others[i]] = others[(i + 1) % candidates];
}

Club* Clubs::find(int32_t id) {
    return findIf(all, [=](const Club& club) { return club.id == id; });
}

Club* Clubs::of(int64_t userId) {
    return findIf(all, [=](Club& club) { return club.find(userId) != nullptr; });
}

ClubMember* Club::find(int64_t userId) {
    return findIf(members, [=](const ClubMember& member) { return member.userId == userId; });
}

ClubMember* Club::leader() {
    return findIf(members, [](const ClubMember& member) { return member.job == JobLeader; });
}

int Club::limit() const {
    // The table counts levels from 1.
    const T_ConsortiaLevelInfo* row = tables().GetConsortiaLvlInfo(uint8_t(level + 1));
    return row ? row->LeaguerNum : 0;
}

int64_t Club::battlePower(World& world) const {
    int64_t power = 0;
    for (const ClubMember& member : members)
        if (Account* account = world.find(member.userId)) power += account->get<Profile>().battlePower();
    return power;
}

}  // namespace sample
