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
    const char *name, *notice;
    int64_t leader;
    std::vector<int64_t> friends;  // the first is the vice leader
    int villagers;
    uint8_t banner, level;
    int32_t neededPower, wealth;
    GuildSeason season;
    bool asksFirst = false;
};

const Founded founded[] = {
    {"Evening Soup Club",
     "Soup at eight, bring a bowl. Wipe your feet first. The good spoons are counted.",
     FirstSimulated + 5,  // Nan Teasel
     {FirstSimulated + 1, FirstSimulated + 2, FirstSimulated + 3, FirstSimulated},
     19,
     37,
     1,
     500,
     12'400,
     {1, 1'840, 620, 3, 2, 4}},
    {"Draught Excluders",
     "We sit in front of doors. Strong knees wanted.",
     FirstSimulated + 8,  // Sir Puddle
     {},
     12,
     5,
     3,
     30'000,
     58'900,
     {5, 3'120, 1'400, 1, 1, 1}},
    {"Umbrella Society",
     "All hooks in the hall are taken.",
     FirstSimulated + 7,  // Petronella
     {FirstSimulated + 4},
     18,
     39,
     0,
     2'000,
     9'150,
     {0, 0, 310, 5, 0, 0}},
    {"Moth and Candle",
     "New faces knock twice. We talk about them over cake, and there is a lot of cake.",
     FirstSimulated + 6,  // Hubert
     {},
     6,
     41,
     0,
     8'000,
     4'300,
     {2, 960, 0, 0, 4, 6},
     true},
    {"Pan Lid Choir", "Loud, and sorry about it.", FirstVillager + 58, {}, 1, 44, 0, 0, 350, {}},
};

}  // namespace

Clubs::Clubs(Account&) {
    int64_t villager = FirstVillager;
    for (const Founded& row : founded) {
        Club club;
        club.id = ++lastId;
        club.name = row.name;
        club.notice = row.notice;
        club.banner = row.banner;
        club.level = row.level;
        club.neededPower = row.neededPower;
        club.wealth = row.wealth;
        club.season = row.season;
        club.asksFirst = row.asksFirst;
        club.members.push_back({row.leader, 2'600, JobLeader, uint8_t(row.asksFirst ? 12 : 0)});
        for (int64_t friendly : row.friends)
            club.members.push_back({friendly, int32_t(1'400 - 90 * club.members.size()),
                                    friendly == row.friends[0] ? JobVice : JobNone});
        for (int i = 0; i < row.villagers; ++i, ++villager)
            club.members.push_back({villager, (row.villagers - i) * 37 % 900, JobNone, uint8_t(i % 7)});
        all.push_back(std::move(club));
    }
    // The leader of this guild has been away for twelve days, so its members vote.
    find(4)->beginVote(now() + ms(Day));
    for (int32_t id : {1, 4, 5}) {
        Club& club = *find(id);
        club.postEnds = now() + ms(3 * Day);
        club.postCost = 200 + 150 * (id % 3);
        club.postUnchecked = id != 4;
    }
}

// Starts a vote about the leader. The votes of simulated members are divided between two candidates; players
// vote themselves.
void Club::beginVote(double ends) {
    voteEnds = ends;
    std::vector<int64_t> others;
    for (const ClubMember& member : members)
        if (member.job != JobLeader) others.push_back(member.userId);
    for (size_t i = 0; i < others.size(); ++i)
        if (isSimulated(others[i])) votes[others[i]] = others[(i + 1) % std::min<size_t>(others.size(), 2)];
}

Club* Clubs::find(int32_t id) {
    const auto club = std::find_if(all.begin(), all.end(), [=](const Club& c) { return c.id == id; });
    return club == all.end() ? nullptr : &*club;
}

Club* Clubs::of(int64_t userId) {
    const auto club = std::find_if(all.begin(), all.end(), [=](Club& c) { return c.find(userId); });
    return club == all.end() ? nullptr : &*club;
}

ClubMember* Club::find(int64_t userId) {
    const auto found =
        std::find_if(members.begin(), members.end(), [=](const ClubMember& m) { return m.userId == userId; });
    return found == members.end() ? nullptr : &*found;
}

ClubMember* Club::leader() {
    const auto found =
        std::find_if(members.begin(), members.end(), [](const ClubMember& m) { return m.job == JobLeader; });
    return found == members.end() ? nullptr : &*found;
}

int Club::limit() const {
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
