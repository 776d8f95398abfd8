// Clubs: to find one, to be let in, to found one, and to lead it. Everything is allowed or refused here,
// whatever the game has thought of it.
#include "server/Guild.h"

#include <algorithm>
#include <cstring>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/Purse.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

constexpr double Minute = 60, Hour = 3'600, Day = 24 * Hour;
constexpr int APage = 10, Vices = 2, MostRenameItems = 200, RenameCosts = 10, MostApplicants = 5;
constexpr uint16_t NamePlate = 44;

// What the player has done in his club today, and when he may join the next.
struct ClubDay {
    int64_t day = 0;
    bool checkedIn = false;
    int32_t donated = 0;
    double mayJoin = 0;
    int32_t helps = 0;  // ever

    static ClubDay& of(Account& me) {
        ClubDay& mine = me.get<ClubDay>();
        const int64_t today = engine::Time::calendar() / 86'400;
        if (mine.day != today) mine.day = today, mine.checkedIn = false, mine.donated = 0;
        return mine;
    }
};

struct ClubVisit {
    double last = 0;  // when the player was here
};

Clubs& clubs(World& world) { return world.commons().get<Clubs>(); }

uint32_t powerOf(World& world, int64_t userId) {
    Account* account = world.find(userId);
    return account ? account->get<Profile>().battlePower() : 0;
}
std::string nameOf(World& world, int64_t userId) {
    Account* account = world.find(userId);
    return account ? account->get<Profile>().name : "";
}

std::vector<Club*> strongestFirst(World& world) {
    std::vector<Club*> all;
    for (Club& club : clubs(world).all) all.push_back(&club);
    std::stable_sort(all.begin(), all.end(),
                     [&](Club* a, Club* b) { return a->battlePower(world) > b->battlePower(world); });
    return all;
}

std::vector<Club*> richestFirst(World& world) {
    std::vector<Club*> all = strongestFirst(world);
    std::stable_sort(all.begin(), all.end(), [](Club* a, Club* b) { return a->wealth > b->wealth; });
    return all;
}

int32_t placeAmong(const std::vector<Club*>& all, const Club& club) {
    return int32_t(std::find(all.begin(), all.end(), &club) - all.begin()) + 1;
}

int32_t rankOf(World& world, const Club& club) { return placeAmong(strongestFirst(world), club); }

bool isManager(const ClubMember* member) {
    return member && (member->job == JobLeader || member->job == JobVice);
}

bool isReviewer(const ClubMember* member) {
    if (!member || isManager(member)) return member;
    const T_ConsortiaJob* title = tables().GetConsortiaJob(member->contribution);
    return title && title->ID == JobReviewer;
}

// --- How a club is seen

void sendOwn(Account& me) {  // 2207
    MSG_RESP_CONSORTIAMYSELF m{};
    m.userId = me.userId;
    Club* club = clubOf(me);
    if (!club) {
        m.guildId = NoGuild;
        m.leaderId = secondsUntil(ClubDay::of(me).mayJoin);
        return me.send(m);
    }
    const ClubMember& mine = *club->find(me.userId);
    m.guildId = club->id;
    m.leaderId = club->leader()->userId;
    m.battlePower = club->battlePower(me.world);
    setText(m.name, club->name);
    setText(m.notice, club->notice);
    setText(m.leaderName, nameOf(me.world, m.leaderId));
    m.rank = rankOf(me.world, *club);
    m.rankingPlace = placeAmong(richestFirst(me.world), *club);
    m.wealth = club->wealth;
    m.neededPower = club->neededPower;
    m.members = uint16_t(club->members.size());
    m.maxMembers = uint16_t(club->limit());
    m.banner = club->banner;
    m.level = club->level;
    m.job = mine.job;
    m.voting = now() < club->voteEnds;
    m.bossOpen = hasBoss(me.world, *club);
    m.contribution = mine.contribution;
    m.renameItems = club->renameItems;
    m.boss = club->season.boss;
    m.battleScore = club->season.battleScore;
    m.territoryScore = club->season.territoryScore;
    m.territoryRank = club->season.territoryRank;
    m.battleRank = club->season.battleRank;
    m.flameRank = club->season.flameRank;
    showNights(me, *club, m);
    for (uint8_t buff : raisedBuffs(me.world, *club))
        if (m.buffCount < std::size(m.buffs)) m.buffs[m.buffCount++] = buff;
    me.send(m);
}

MSG_RESP_RANKCONSORTIA_TEMP summaryOf(World& world, const Club& club) {
    MSG_RESP_RANKCONSORTIA_TEMP m{};
    setText(m.name, club.name);
    m.guildId = club.id;
    m.rank = rankOf(world, club);
    m.wealth = club.wealth;
    m.battlePower = int32_t(club.battlePower(world));
    m.neededPower = club.neededPower;
    m.members = uint8_t(club.members.size());
    m.maxMembers = uint8_t(club.limit());
    m.banner = club.banner;
    return m;
}

void sendList(Account& me, const MSG_REQUEST_RANKCONSORTIA& request) {  // 2241
    std::vector<Club*> all =
        request.kind == request.ByWealth ? richestFirst(me.world) : strongestFirst(me.world);
    const std::string part = text(request.name);
    if (request.kind == request.ByName)
        std::erase_if(
            all, [&](Club* c) { return !strcasestr(std::string(inWords(c->name)).c_str(), part.c_str()); });
    MSG_RESP_RANKCONSORTIA m{};
    MSG_RESP_RANKCONSORTIA_EX more{};
    m.kind = request.kind;
    m.page = std::max(request.page, 0);
    m.total = int32_t(all.size());
    more.kind = uint8_t(request.kind);
    for (size_t i = size_t(m.page) * APage; i < all.size() && m.count < APage; ++i) {
        m.guilds[m.count++] = summaryOf(me.world, *all[i]);
        more.guilds[more.count++] = {all[i]->id, all[i]->season};
    }
    me.send(m);
    me.send(more);
}

void sendInfo(Account& me, const GuildRequest& request) {  // 2374
    const Club* club = clubs(me.world).find(request.first);
    if (!club) return;
    MSG_RESP_CONSORTIA_INFO m{};
    m.guild = summaryOf(me.world, *club);
    m.season = club->season;
    me.send(m);
}

void sendNotice(Account& me, const GuildRequest& request) {  // 2202
    const Club* club = clubs(me.world).find(request.first);
    if (!club) return;
    MSG_RESP_CONSORTIAPROCLAIM m{};
    m.guildId = club->id;
    setText(m.notice, club->notice);
    me.send(m);
}

void sendMembers(Account& me, const MSG_REQUEST_CONSORTIAMEMBER& request) {  // 2208
    Club* club = clubs(me.world).find(request.guildId);
    if (!club) return;
    MSG_RESP_CONSORTIAMEMBER m{};
    m.total = int32_t(club->members.size());
    m.page = std::max(request.page, 0);
    m.guildId = club->id;
    m.asker = request.asker;
    for (size_t i = size_t(m.page) * APage; i < club->members.size() && m.count < APage; ++i) {
        const ClubMember& member = club->members[i];
        Account* account = me.world.find(member.userId);
        const double visit = account ? account->get<ClubVisit>().last : 0;
        const int daysAway = visit ? int((now() - visit) / (Day * 1'000)) : member.daysAway;
        const bool isHere = account && (account->online || (isNeighbour(member.userId) && !daysAway));
        MSG_RESP_CONSORTIAMEMBER_TEMP& row = m.members[m.count++];
        setText(row.name, nameOf(me.world, member.userId));
        row.battlePower = int32_t(powerOf(me.world, member.userId));
        row.contribution = member.contribution;
        row.userId = member.userId;
        row.daysAway = uint8_t(std::min(daysAway, 255));
        row.online = isHere ? 1 : row.Offline;
        row.job = member.job;
    }
    me.send(m);
}

// --- Who knocks

void sendApplicants(Account& me, const GuildRequest& request) {  // 2290
    Club* club = clubOf(me);
    if (!club || !isReviewer(club->find(me.userId))) return;
    MSG_RESP_CONSORTIAAUTHUSER m{};
    m.page = std::max(request.first, 0);
    m.total = int32_t(club->applicants.size());
    for (size_t i = size_t(m.page) * APage; i < club->applicants.size() && m.count < APage; ++i) {
        GuildApplicant& row = m.applicants[m.count++];
        row.userId = club->applicants[i];
        setText(row.name, nameOf(me.world, row.userId));
        row.battlePower = int32_t(powerOf(me.world, row.userId));
    }
    me.send(m);
}

// Whoever may let them in sees it at once.
void tellReviewers(World& world, const Club& club) {
    for (Account* player : world.players())
        if (clubOf(*player) == &club) sendApplicants(*player, {});
}

// --- In and out

// Who comes or goes changes the club's power and its places.
void tellRecord(World& world, const Club& club) {
    for (Account* player : world.players())
        if (clubOf(*player) == &club) sendOwn(*player);
}

void welcome(World& world, Club& club, int64_t userId) {
    std::erase(club.applicants, userId);
    News news{};
    news.kind = News::Joined;
    news.userId = userId;
    setText(news.name, nameOf(world, userId));
    tellClub(world, club, news);
    club.members.push_back({userId, 0, JobNone, 0});
    tellRecord(world, club);
}

// 0 in, 1 full, 2 applied, 3 too early. A call for members may promise that nobody is asked.
int32_t enter(Account& me, Club& club, bool unchecked) {
    if (now() < ClubDay::of(me).mayJoin) return 3;
    if (int(club.members.size()) >= club.limit()) return 1;
    if (club.asksFirst && !unchecked) {
        if (std::find(club.applicants.begin(), club.applicants.end(), me.userId) == club.applicants.end())
            club.applicants.push_back(me.userId);
        club.nextVisitor = now() + seconds(Minute);
        tellReviewers(me.world, club);
        return 2;
    }
    welcome(me.world, club, me.userId);
    return 0;
}

void join(Account& me, const MSG_REQUEST_JOINCONSORTIA& request) {  // 2228
    if (request.guildId == NoGuild) return sendOwn(me);
    Club* club = clubs(me.world).find(request.guildId);
    if (!club || clubOf(me) || int64_t(powerOf(me.world, me.userId)) < club->neededPower) return;
    const int32_t result =
        enter(me, *club, request.fromPost && club->postUnchecked && now() < club->postEnds);
    if (request.fromPost) {
        constexpr uint8_t results[] = {0, 5, 3, 4};
        MSG_RESP_CONSORTIA_JOIN_FROM_RECRUITMENT m{};
        m.result = results[result];
        m.wait = secondsUntil(ClubDay::of(me).mayJoin);
        return me.send(m);
    }
    MSG_RESP_JOINCONSORTIA2 m{};
    m.result = result;
    m.wait = secondsUntil(ClubDay::of(me).mayJoin);
    me.send(m);
}

void leave(Account& me, const GuildUserRequest& request) {  // 2214
    enum : int32_t { notAllowed = 1, othersAreLeft = 2 };
    Club* club = clubOf(me);
    if (!club) return;
    const ClubMember mine = *club->find(me.userId);
    const ClubMember* other = club->find(request.userId);
    if (!other) return;
    const bool oneself = other->userId == me.userId;
    if (!oneself && (!isManager(&mine) || other->job == JobLeader || other->job == mine.job))
        return me.send(GuildResult{{2215}, notAllowed});
    if (oneself && mine.job == JobLeader && club->members.size() > 1)
        return me.send(GuildResult{{2215}, othersAreLeft});

    News news{};
    news.kind = News::Left;
    news.userId = other->userId;
    setText(news.name, nameOf(me.world, other->userId));
    tellClub(me.world, *club, news);
    Account* gone = me.world.find(news.userId);
    if (gone) {
        ClubDay::of(*gone).mayJoin = now() + seconds(Hour);
        gone->get<Purse>()[GuildWealth] = 0;
    }
    std::erase_if(club->members, [&](const ClubMember& m) { return m.userId == news.userId; });
    if (club->members.empty())
        std::erase_if(clubs(me.world).all, [id = club->id](const Club& c) { return c.id == id; });
    else
        tellRecord(me.world, *club);
    me.send(GuildResult{{2215}, 0});
}

// --- Founding and changing

bool isTaken(World& world, const std::string& name) {
    const auto& all = clubs(world).all;
    return std::any_of(all.begin(), all.end(), [&](const Club& c) { return c.name == name; });
}

int32_t priceOf(uint8_t banner) {
    const T_CorpsBannerInfo* row = tables().GetCorpsBannerInfo(banner);
    return row ? std::max(row->Cash, 0) : -1;  // there is no such banner
}

void found(Account& me, const MSG_REQUEST_CREATECONSORTIA& request) {  // 2204
    enum : int32_t { done, taken, badName, inClub, badNotice, weak, poor };
    MSG_RESP_CREATECONSORTIA m{};
    const std::string name = text(request.name);
    const int32_t sparks = priceOf(request.banner);
    m.result = clubOf(me)                                                         ? inClub
               : name.empty() || sparks < 0                                       ? badName
               : isTaken(me.world, name)                                          ? taken
               : me.get<Purse>()[Sparks] < sparks                                 ? poor
               : !payWithHelp(me, Coins, tables().guildCosts().CreateMoney, true) ? poor
               : !pay(me, Sparks, sparks)                                         ? poor
                                                                                  : done;
    if (m.result) return me.send(m);

    Clubs& all = clubs(me.world);
    Club club;
    club.id = ++all.lastId;
    club.name = name;
    club.notice = text(request.notice);
    club.banner = request.banner;
    club.neededPower = std::clamp(request.neededPower, 0, 300'000);
    club.asksFirst = true;
    club.wealth = 12'000;  // the valley helps with the first house
    club.members.push_back({me.userId, 0, JobLeader, 0});
    club.nextVisitor = now() + seconds(Minute);
    all.all.push_back(club);
    m.guildId = club.id;
    setText(m.name, club.name);
    setText(m.notice, club.notice);
    m.neededPower = club.neededPower;
    m.banner = club.banner;
    m.rank = rankOf(me.world, all.all.back());
    m.rankingPlace = placeAmong(richestFirst(me.world), all.all.back());
    me.send(m);
    sendOwn(me);
}

void edit(Account& me, const MSG_REQUEST_EDITCONSORTIA& request) {  // 2210
    enum : int32_t { done, notAllowed, poor };
    Club* club = clubOf(me);
    const int32_t sparks = priceOf(request.banner);
    if (!club || !isManager(club->find(me.userId)) || sparks < 0)
        return me.send(GuildResult{{2211}, notAllowed});
    if (priceOf(club->banner) == 0 && !pay(me, Sparks, sparks)) return me.send(GuildResult{{2211}, poor});
    club->neededPower = std::clamp(request.neededPower, 0, 300'000);
    club->banner = request.banner;
    club->notice = text(request.notice);
    News news{};
    news.kind = News::Edited;
    news.userId = me.userId;
    news.neededPower = club->neededPower;
    news.banner = club->banner;
    setText(news.notice, club->notice);
    tellClub(me.world, *club, news);
    me.send(GuildResult{{2211}, done});
}

void rename(Account& me, const MSG_REQUEST_EDITCONSORTIANAME& request) {  // 2307
    enum : int32_t { done, taken, tooFewPlates = 3, badName = 4 };
    Club* club = clubOf(me);
    const std::string name = text(request.name);
    if (!club || !isManager(club->find(me.userId)) || name.empty())
        return me.send(GuildResult{{2308}, badName});
    if (isTaken(me.world, name)) return me.send(GuildResult{{2308}, taken});
    if (club->renameItems < RenameCosts) return me.send(GuildResult{{2308}, tooFewPlates});
    club->renameItems -= RenameCosts;
    club->name = name;
    News news{};
    news.kind = News::Renamed;
    news.userId = me.userId;
    setText(news.name, name);
    news.renameItems = club->renameItems;
    tellClub(me.world, *club, news);
    me.send(GuildResult{{2308}, done});
}

// --- Who decides

void setJob(Account& me, const MSG_REQUEST_CONSORTIASETJOB& request) {  // 2219
    enum : int32_t { done, notPossible };
    Club* club = clubOf(me);
    ClubMember* other = club ? club->find(request.userId) : nullptr;
    const auto vices = club ? std::count_if(club->members.begin(), club->members.end(),
                                            [](const ClubMember& m) { return m.job == JobVice; })
                            : 0;
    if (!other || club->leader()->userId != me.userId || other->userId == me.userId ||
        (request.job != JobNone && request.job != JobVice) || (request.job == JobVice && vices >= Vices))
        return me.send(GuildResult{{2220}, notPossible});
    other->job = request.job;
    News news{};
    news.kind = News::JobChanged;
    news.userId = other->userId;
    news.job = request.job;
    setText(news.name, nameOf(me.world, other->userId));
    tellClub(me.world, *club, news);
    me.send(GuildResult{{2220}, done});
}

void handOver(World& world, Club& club, int64_t userId) {
    ClubMember* before = club.leader();
    ClubMember* next = club.find(userId);
    if (!next || next == before) return;
    News news{};
    news.kind = News::NewLeader;
    news.userId = before->userId;
    news.secondId = next->userId;
    setText(news.name, nameOf(world, before->userId));
    setText(news.secondName, nameOf(world, next->userId));
    before->job = JobNone;
    next->job = JobLeader;
    tellClub(world, club, news);
}

void giveAway(Account& me, const GuildUserRequest& request) {  // 2221
    Club* club = clubOf(me);
    if (club && club->leader()->userId == me.userId) handOver(me.world, *club, request.userId);
}

std::vector<const ClubMember*> candidates(const Club& club) {
    std::vector<const ClubMember*> all;
    for (const ClubMember& member : club.members)
        if (member.job != JobLeader) all.push_back(&member);
    std::stable_sort(all.begin(), all.end(), [](const ClubMember* a, const ClubMember* b) {
        return a->contribution > b->contribution;
    });
    return all;
}

int64_t votesFor(const Club& club, int64_t userId) {
    return std::count_if(club.votes.begin(), club.votes.end(), [=](auto& v) { return v.second == userId; });
}

void sendVote(Account& me, const GuildRequest& request) {  // 2275
    const Club* club = clubOf(me);
    if (!club) return;
    const auto all = candidates(*club);
    MSG_RESP_CONSORTIAVOTEINFO m{};
    m.total = int32_t(all.size());
    m.page = std::max(request.first, 0);
    m.seconds = secondsUntil(club->voteEnds);
    m.voted = int32_t(club->votes.count(me.userId));
    for (size_t i = size_t(m.page) * APage; i < all.size() && m.count < APage; ++i) {
        GuildCandidate& row = m.candidates[m.count++];
        setText(row.name, nameOf(me.world, all[i]->userId));
        row.userId = all[i]->userId;
        row.contribution = all[i]->contribution;
        row.votes = uint16_t(votesFor(*club, row.userId));
    }
    me.send(m);
}

void vote(Account& me, const GuildUserRequest& request) {  // 2277
    Club* club = clubOf(me);
    const ClubMember* candidate = club ? club->find(request.userId) : nullptr;
    if (!candidate || candidate->job == JobLeader || now() >= club->voteEnds || club->votes.count(me.userId))
        return;
    club->votes[me.userId] = request.userId;
    MSG_RESP_CONSORTIAVOTE m{};
    m.candidate = request.userId;
    for (Account* player : me.world.players())
        if (clubOf(*player) == club) player->send(m);
}

// Nobody waits longer than twelve days for a leader who doesn't come. Then everybody has a day to vote.
bool missLeader(World& world, Club& club) {
    const int64_t leader = club.leader()->userId;
    if (isNeighbour(leader) || club.voteEnds || club.members.size() < 2) return false;
    double& seen = world.find(leader)->get<ClubVisit>().last;
    if (!seen) seen = now();
    if (now() < seen + 12 * Day * 1'000) return false;
    club.beginVote(now() + Day * 1'000);
    return true;
}

void countVotes(World& world, Club& club) {
    if (!club.voteEnds || now() < club.voteEnds) return;
    club.voteEnds = 0;
    const auto all = candidates(club);
    const auto best = std::max_element(all.begin(), all.end(), [&](const auto* a, const auto* b) {
        return votesFor(club, a->userId) < votesFor(club, b->userId);
    });
    // Without a single vote the leader keeps the chair.
    if (best != all.end() && votesFor(club, (*best)->userId)) handOver(world, club, (*best)->userId);
    club.votes.clear();
}

// --- Who comes

void decide(Account& me, const MSG_REQUEST_DEALCONSORTIAAUTHUSER& request) {  // 2292
    enum : int32_t { done, full, inClub };
    Club* club = clubOf(me);
    if (!club || !isReviewer(club->find(me.userId)) || !std::erase(club->applicants, request.userId)) return;
    int32_t result = done;
    if (request.accept && clubs(me.world).of(request.userId))
        result = inClub;
    else if (request.accept && int(club->members.size()) >= club->limit())
        result = full, club->applicants.push_back(request.userId);
    else if (request.accept)
        welcome(me.world, *club, request.userId);
    me.send(GuildResult{{2293}, result});
    tellReviewers(me.world, *club);
}

void sendInvitation(const Club& club, Account& to) {  // 2244
    MSG_RESP_CONSORTIAINVITE letter{};
    letter.invited = to.userId;
    letter.guildId = club.id;
    letter.neededPower = club.neededPower;
    setText(letter.name, club.name);
    letter.guild = summaryOf(to.world, club);
    letter.season = club.season;
    to.send(letter);
}

// Which clubs have asked him while he was out.
struct ClubLetters {
    std::vector<int32_t> from;
    auto fields() { return std::tie(from); }
};

void invite(Account& me, const GuildUserRequest& request) {  // 2254
    enum : uint8_t { sent, full, inClub, notAllowed, asked };
    MSG_RESP_CONSORTIAINVITEPLAYER m{};
    Club* club = clubOf(me);
    Account* other = me.world.find(request.invited);
    if (!other) return;
    m.result = !club || !isManager(club->find(me.userId))                                    ? notAllowed
               : clubOf(*other)                                                              ? inClub
               : int(club->members.size()) >= club->limit()                                  ? full
               : std::count(club->applicants.begin(), club->applicants.end(), other->userId) ? asked
                                                                                             : sent;
    me.send(m);
    if (m.result != sent) return;
    if (isNeighbour(other->userId)) {  // they come
        club->applicants.push_back(other->userId);
        return tellReviewers(me.world, *club);
    }
    // Players decide for themselves, when they are back at the latest.
    auto& letters = other->get<ClubLetters>().from;
    if (std::ranges::find(letters, club->id) == letters.end()) letters.push_back(club->id);
    sendInvitation(*club, *other);
}

void answerInvitation(Account& me, const MSG_REQUEST_DEALCONSORTIAINVITE& request) {  // 2300
    enum : int32_t { in, full, inClub, tooEarly, gone };
    std::erase(me.get<ClubLetters>().from, request.guildId);
    if (request.refuse) return;
    Club* club = clubs(me.world).find(request.guildId);
    constexpr int32_t results[] = {in, full, in, tooEarly};
    me.send(GuildResult{{2301}, clubOf(me) ? inClub : !club ? gone : results[enter(me, *club, true)]});
}

// Villagers who are in no club look around; a neighbour who leads one lets them in by himself.
void receiveVisitors(World& world, Club& club) {
    if (!club.nextVisitor || now() < club.nextVisitor) return;
    const bool isRun = !isNeighbour(club.leader()->userId);
    if (!isRun) {
        club.nextVisitor = 0;
        for (const std::vector<int64_t> waiting = club.applicants; int64_t userId : waiting)
            if (!clubs(world).of(userId)) welcome(world, club, userId);
        return;
    }
    // They came when they came, also while nobody was there to open.
    const bool called = club.nextVisitor < club.postEnds;
    const double next = club.nextVisitor + seconds((called ? 5 : 20) * Minute);
    const bool hasRoom = club.applicants.size() < MostApplicants && int(club.members.size()) < club.limit();
    club.nextVisitor = hasRoom ? next : std::max(next, now());
    if (!hasRoom) return;
    for (int64_t userId = FirstVillager + World::Villagers - 1; userId >= FirstVillager; --userId) {
        const bool waits = std::count(club.applicants.begin(), club.applicants.end(), userId);
        if (waits || clubs(world).of(userId) || int64_t(powerOf(world, userId)) < club.neededPower) continue;
        if (called && club.postUnchecked) return welcome(world, club, userId);
        club.applicants.push_back(userId);
        return tellReviewers(world, club);
    }
}

// --- The board where clubs call for members

void sendPosts(Account& me, const MSG_REQUEST_CONSORTIARECRUITMENTINFO& request) {  // 2372
    MSG_RESP_CONSORTIA_RECRUITMENT_INFO m{};
    std::vector<Club*> all;
    for (Club& club : clubs(me.world).all)
        if (now() < club.postEnds) all.push_back(&club);
    std::stable_sort(all.begin(), all.end(), [](Club* a, Club* b) { return a->postCost > b->postCost; });
    m.total = int32_t(all.size());
    m.page = std::max(request.page, 0);
    if (const Club* mine = clubOf(me); mine && now() < mine->postEnds) {
        m.seconds = secondsUntil(mine->postEnds);
        m.spent = mine->postCost;
        m.unchecked = mine->postUnchecked;
    }
    for (size_t i = size_t(m.page) * APage; i < all.size() && m.count < APage; ++i) {
        GuildPost& post = m.posts[m.count++];
        post.guildId = all[i]->id;
        post.neededPower = all[i]->neededPower;
        setText(post.name, all[i]->name);
        post.spent = all[i]->postCost;
        post.members = uint8_t(all[i]->members.size());
        post.maxMembers = uint8_t(all[i]->limit());
        post.banner = all[i]->banner;
    }
    me.send(m);
}

void publish(Account& me, const MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH& request) {  // 2370
    enum : uint8_t { done, notAllowed = 2, poor = 5 };
    MSG_RESP_CONSORTIA_RECRUITMENT_PUBLISH m{};
    Club* club = clubOf(me);
    const bool leads = club && club->leader()->userId == me.userId;
    m.result = !leads                                                  ? notAllowed
               : request.wealth < tables().guildCosts().AdvConsumption ? poor
               : request.wealth > club->wealth                         ? poor
                                                                       : done;
    if (m.result == done) {
        club->wealth -= request.wealth;
        club->postCost = request.wealth;
        club->postUnchecked = request.unchecked;
        club->postEnds = now() + 86'400'000;
        club->nextVisitor = now() + seconds(Minute);
        News news{};
        news.kind = News::WealthChanged;
        tellClub(me.world, *club, news);
    }
    me.send(m);
}

// --- What members give

void checkIn(Account& me, const MsgHead&) {  // 2309
    Club* club = clubOf(me);
    ClubDay& today = ClubDay::of(me);
    if (!club || std::exchange(today.checkedIn, true)) return;
    for (const T_ConsortiaCheckInReward& reward : tables().guildCheckInRewards()) {
        if (reward.kind == 1)
            club->wealth += reward.amount;
        else
            earn(me, GuildWealth, reward.amount);
    }
    News news{};
    news.kind = News::WealthChanged;
    tellClub(me.world, *club, news);
    MSG_RESP_CONSORTIACHECKIN m{};
    m.wealth = me.get<Purse>()[GuildWealth];
    me.send(m);
}

void donate(Account& me, const GuildRequest& request) {  // 2212
    constexpr int32_t wealthEach = 10;
    Club* club = clubOf(me);
    if (!club || request.second < 1) return;
    MSG_RESP_CONSORTIAPRESENT m{};
    m.kind = request.first;
    News news{};
    news.userId = me.userId;
    setText(news.name, nameOf(me.world, me.userId));
    if (request.first == PresentRenameItems) {
        const bool fits = request.second <= MostRenameItems - club->renameItems;
        m.result = !fits || !take(me, NamePlate, request.second);
        if (m.result == 0) news.renameItems = club->renameItems += request.second;
        news.kind = News::RenameItems;
    } else {
        ClubDay& today = ClubDay::of(me);
        const bool allowed = request.first == PresentKeepsakes &&
                             int64_t(today.donated) + request.second <= tables().guildCosts().Shard;
        m.result = !allowed || !pay(me, Keepsakes, request.second);
        if (m.result == 0) {
            today.donated += request.second;
            club->find(me.userId)->contribution += request.second;
            club->wealth += wealthEach * request.second;
            earn(me, GuildWealth, request.second);
        }
        news.kind = News::Donated;
        news.amount = request.second;
    }
    if (m.result == 0) {
        ++me.get<ClubDay>().helps;
        tellClub(me.world, *club, news);
    }
    me.send(m);
}

}  // namespace

int helpsOf(Account& me) { return me.get<ClubDay>().helps; }
Club* clubOf(Account& me) { return clubs(me.world).of(me.userId); }

void tellClub(World& world, const Club& club, MSG_RESP_CONSORTIACHATBRO news,
              const std::function<void(Account&, MSG_RESP_CONSORTIACHATBRO&)>& fill) {
    news.guildId = club.id;
    news.wealth = club.wealth;
    news.level = club.level;
    news.banner = club.banner;
    for (const ClubMember& member : club.members)
        if (Account* account = world.find(member.userId)) {
            if (fill) fill(*account, news);
            account->send(news);
        }
}

void InstallGuild() {
    on(2202, sendNotice);
    on(found);
    on(2206, [](Account& me, const Message&) { sendOwn(me); });
    on(sendMembers);
    on(edit);
    on(2212, donate);
    on(2214, leave);
    on(setJob);
    on(2221, giveAway);
    on(join);
    on(sendList);
    on(2254, invite);
    on(2275, sendVote);
    on(2277, vote);
    on(2290, sendApplicants);
    on(decide);
    on(answerInvitation);
    on(rename);
    on(2309, checkIn);
    on(publish);
    on(sendPosts);
    on(2374, sendInfo);
    atLogin([](Account& me) {
        sendOwn(me);
        // The smallest club asks everybody.
        constexpr int32_t panLidChoir = 5;
        if (Club* club = clubs(me.world).find(panLidChoir); club && !clubOf(me)) sendInvitation(*club, me);
        for (int32_t id : me.get<ClubLetters>().from)
            if (const Club* club = clubs(me.world).find(id); club && !clubOf(me)) sendInvitation(*club, me);
    });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const ClubDay& today = ClubDay::of(owner);
        m.guildCheckedIn = today.checkedIn;
        m.guildDaily = uint32_t(today.donated);
    });
    // The clubs' own business goes on while anybody plays.
    whileAway([](Account& me) {
        if (Club* club = clubOf(me)) missLeader(me.world, *club);
    });
    eachStep([](Account& me) {
        me.get<ClubVisit>().last = now();
        for (Club& club : clubs(me.world).all) {
            receiveVisitors(me.world, club);
            if (missLeader(me.world, club)) tellRecord(me.world, club);
            countVotes(me.world, club);
        }
    });
}

}  // namespace sample
