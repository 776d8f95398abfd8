// The leader of a guild: his vice leaders, his successor, and the vote about him if he stays away.
#include <algorithm>
#include <utility>

#include "server/Feature.h"
#include "server/GuildOffice.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

constexpr int MostVices = 2;  // vice leaders that a guild can have

// Whether the player may give this job to this member of his guild.
bool maySetJob(Account& me, int64_t userId, uint8_t job) {
    Club* club = clubOf(me);
    if (!club || club->leader()->userId != me.userId) return false;
    if (userId == me.userId || !club->find(userId)) return false;
    const auto vices = std::ranges::count(club->members, JobVice, &ClubMember::job);
    return job == JobNone || (job == JobVice && vices < MostVices);
}

void setJob(Account& me, const MSG_REQUEST_CONSORTIASETJOB& request) {  // message 2219
    using Result = GuildResult::SetJob;
    const auto respond = [&](int32_t result) { me.send(GuildResult{{2220}, result}); };
    if (!maySetJob(me, request.userId, request.job)) return respond(Result::NotPossible);
    Club& club = *clubOf(me);
    club.find(request.userId)->job = request.job;
    News news = newsAbout(me.world, request.userId, News::JobChanged);
    news.job = request.job;
    tellClub(me.world, club, news);
    tellReviewers(me.world, club);
    respond(Result::Done);
}

// For the old and the new leader of a guild: if one of them is offline at the change, he is told at his next
// login.
struct Promoted {
    int64_t formerLeader = 0;  // 0: nothing to tell
    auto fields() { return std::tie(formerLeader); }
};

// Returns the news that the guild has another leader.
News newLeader(World& world, int64_t before, int64_t next) {
    News news = newsAbout(world, before, News::NewLeader);
    news.secondId = next;
    ::setText(news.secondName, nameOf(world, next));
    return news;
}

// Makes a member the leader. The old leader becomes an ordinary member.
void handOver(World& world, Club& club, int64_t userId) {
    ClubMember* before = club.leader();
    ClubMember* next = club.find(userId);
    if (!next || next == before) return;
    before->job = JobNone;
    next->job = JobLeader;
    tellClub(world, club, newLeader(world, before->userId, next->userId));
    tellReviewers(world, club);
    for (int64_t concerned : {before->userId, next->userId})
        if (Account& player = *world.find(concerned); !player.online)
            player.get<Promoted>().formerLeader = before->userId;
}

// Called at login: tells a player whether he has become the leader or has lost the office while he was
// offline.
void tellNewLeader(Account& me) {
    const int64_t before = std::exchange(me.get<Promoted>().formerLeader, 0);
    Club* club = clubOf(me);
    if (!before || !club) return;
    const int64_t leader = club->leader()->userId;
    // If the office has changed hands again since then, the news would be wrong.
    const bool wasLeader = before == me.userId, isLeader = leader == me.userId;
    if (wasLeader == isLeader) return;
    News news = newLeader(me.world, before, leader);
    // `tellClub` sets these values for players who are online.
    news.guildId = club->id;
    news.wealth = club->wealth;
    news.level = club->level;
    news.banner = club->banner;
    me.send(translatedRecord(news));
}

void giveAway(Account& me, const GuildUserRequest& request) {  // message 2221
    Club* club = clubOf(me);
    if (club && club->leader()->userId == me.userId) handOver(me.world, *club, request.userId);
}

// --- The vote

// Returns the members by contribution. The leader is a candidate, too, since he may have come back.
std::vector<const ClubMember*> candidates(const Club& club) {
    std::vector<const ClubMember*> all;
    for (const ClubMember& member : club.members) all.push_back(&member);
    std::stable_sort(all.begin(), all.end(), [](const ClubMember* a, const ClubMember* b) {
        return a->contribution > b->contribution;
    });
    return all;
}

int64_t votesFor(const Club& club, int64_t userId) {
    return std::count_if(club.votes.begin(), club.votes.end(), [=](auto& v) { return v.second == userId; });
}

void sendVote(Account& me, const MSG_REQUEST_CONSORTIAPAGE& request) {  // message 2275
    const Club* club = clubOf(me);
    if (!club) return;
    const auto all = candidates(*club);
    MSG_RESP_CONSORTIAVOTEINFO m{};
    m.total = int32_t(all.size());
    m.page = std::max(request.page, 0);
    m.seconds = secondsUntil(club->voteEnds);
    m.voted = int32_t(club->votes.count(me.userId));
    for (const ClubMember* candidate : pageOf(all, size_t(m.page))) {
        GuildCandidate& row = m.candidates[m.count++];
        setText(row.name, nameOf(me.world, candidate->userId));
        row.userId = candidate->userId;
        row.contribution = candidate->contribution;
        row.votes = uint16_t(votesFor(*club, row.userId));
    }
    me.send(m);
}

void vote(Account& me, const GuildUserRequest& request) {  // message 2277
    Club* club = clubOf(me);
    const ClubMember* candidate = club ? club->find(request.userId) : nullptr;
    if (!candidate || now() >= club->voteEnds || club->votes.count(me.userId)) return;
    club->votes[me.userId] = request.userId;
    MSG_RESP_CONSORTIAVOTE m{};
    m.candidate = request.userId;
    for (Account* player : me.world.players())
        if (clubOf(*player) == club) player->send(m);
}

// Starts a vote of one day if the leader is a player who hasn't been online for a week. Returns whether it
// did.
bool voteOnAbsentLeader(World& world, Club& club) {
    const int64_t leader = club.leader()->userId;
    if (isSimulated(leader) || club.voteEnds || club.members.size() < 2) return false;
    double& seen = world.find(leader)->get<ClubVisit>().last;
    if (!seen) seen = now();  // the week begins now
    if (now() < seen + ms(7 * Day)) return false;
    club.beginVote(now() + ms(Day));
    return true;
}

struct VoteKnown {
    double ends = 0;  // end of the last vote that the player was told of in this session; 0: none
};

// Tells a member that a vote runs, once in each session until he has voted.
void callToVote(Account& me) {
    const Club* club = clubOf(me);
    if (!club || !club->voteEnds || club->votes.contains(me.userId)) return;
    const double known = std::exchange(me.get<VoteKnown>().ends, club->voteEnds);
    if (known == club->voteEnds) return;
    constexpr uint32_t notice = 2;  // its number; the Apple Fair's is 1
    sendBulletin(me, notice, "Your club is choosing a leader. Vote in the Club House!");
}

// Ends the guild's vote when its time is over. With equal votes, the member with the highest contribution
// wins; without any vote the leader stays.
void countVotes(World& world, Club& club) {
    if (!club.voteEnds || now() < club.voteEnds) return;
    club.voteEnds = 0;
    const auto all = candidates(club);
    const auto best = std::max_element(all.begin(), all.end(), [&](const auto* a, const auto* b) {
        return votesFor(club, a->userId) < votesFor(club, b->userId);
    });
    if (best != all.end() && votesFor(club, (*best)->userId)) handOver(world, club, (*best)->userId);
    club.votes.clear();
    tellRecord(world, club);
}

}  // namespace

void InstallGuildVote() {
    on(setJob);
    on(2221, giveAway);
    on(2275, sendVote);
    on(2277, vote);
    // Votes of all guilds go on while any player is online. For the player's own guild the leader is checked
    // before `ClubVisit` is set, since he may be that leader himself.
    whileAway([](Account& me) {
        if (Club* club = clubOf(me)) voteOnAbsentLeader(me.world, *club);
    });
    eachStep([](Account& me) {
        for (Club& club : clubs(me.world).all) {
            if (voteOnAbsentLeader(me.world, club)) tellRecord(me.world, club);
            countVotes(me.world, club);
        }
        callToVote(me);
    });
    atLogin([](Account& me) {
        me.get<VoteKnown>().ends = 0;
        tellNewLeader(me);
    });
}

}  // namespace sample
