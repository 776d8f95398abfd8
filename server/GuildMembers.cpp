// The members of guilds, applications, and invitations.
#include <algorithm>
#include <utility>

#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "engine/base/FormatText.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/GuildOffice.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

constexpr int MostApplicants = 5;  // while so many wait, no further simulated players apply

void sendMembers(Account& me, const MSG_REQUEST_CONSORTIAMEMBER& request) {  // message 2208
    Club* club = clubs(me.world).find(request.guildId);
    if (!club) return;
    MSG_RESP_CONSORTIAMEMBER m{};
    m.total = int32_t(club->members.size());
    m.page = std::max(request.page, 0);
    m.guildId = club->id;
    m.asker = request.asker;
    for (const ClubMember& member : pageOf(club->members, size_t(m.page))) {
        Account* account = me.world.find(member.userId);
        const double visit = account ? account->get<ClubVisit>().last : 0;
        const int daysAway = visit ? int((now() - visit) / ms(Day)) : member.daysAway;
        const bool isHere = account && (account->online || (isSimulated(member.userId) && !daysAway));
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

// --- Applicants

void sendApplicants(Account& me, const MSG_REQUEST_CONSORTIAPAGE& request) {  // message 2290
    Club* club = clubOf(me);
    if (!club || !isReviewer(club->find(me.userId))) return;
    MSG_RESP_CONSORTIAAUTHUSER m{};
    m.page = std::max(request.page, 0);
    m.total = int32_t(club->applicants.size());
    for (int64_t userId : pageOf(club->applicants, size_t(m.page))) {
        GuildApplicant& row = m.applicants[m.count++];
        row.userId = userId;
        setText(row.name, nameOf(me.world, userId));
        row.battlePower = int32_t(powerOf(me.world, userId));
    }
    me.send(m);
}

bool hasApplied(const Club& club, int64_t userId) {
    return std::ranges::find(club.applicants, userId) != club.applicants.end();
}

// --- Joining and leaving

// Lets a text run in front of all windows. "" removes the last one.
void showInFront(Account& me, const std::string& words) {
    MSG_CHARGESERVER_GMBULLETIN m{};
    setText(m.text, words);
    me.send(m);
}

void welcome(World& world, Club& club, int64_t userId) {
    if (std::erase(club.applicants, userId)) tellReviewers(world, club);
    if (Account* newcomer = world.find(userId))
        showInFront(*newcomer, "");  // removes another guild's refusal
    tellClub(world, club, newsAbout(world, userId, News::Joined));
    club.members.push_back({.userId = userId});
    tellRecord(world, club);
}

using Joined = MSG_RESP_JOINCONSORTIA2;
using JoinedFromPost = MSG_RESP_CONSORTIA_JOIN_FROM_RECRUITMENT;

// Lets a player join, or adds him to the applicants. With `unchecked`, nobody has to accept him.
Joined::Result enter(Account& me, Club& club, bool unchecked) {
    if (now() < ClubDay::of(me).mayJoin) return Joined::TooEarly;
    if (club.isFull()) return Joined::Full;
    if (club.asksFirst && !unchecked) {
        if (!hasApplied(club, me.userId)) club.applicants.push_back(me.userId);
        club.applicantsDue = now() + seconds(Minute);
        tellReviewers(me.world, club);
        return Joined::Applied;
    }
    welcome(me.world, club, me.userId);
    return Joined::In;
}

// Answers to a call for members have other numbers for the same results.
JoinedFromPost::Result fromPost(Joined::Result result) {
    switch (result) {
        case Joined::In: break;
        case Joined::Full: return JoinedFromPost::Full;
        case Joined::Applied: return JoinedFromPost::Applied;
        case Joined::TooEarly: return JoinedFromPost::TooEarly;
    }
    return JoinedFromPost::In;
}

void join(Account& me, const MSG_REQUEST_JOINCONSORTIA& request) {  // message 2228
    if (request.guildId == NoGuild) return sendOwn(me);
    Club* club = clubs(me.world).find(request.guildId);
    if (!club || clubOf(me)) return;
    // The guild requires more battle power than the player has. His client didn't know, so it is sent the
    // guild's values.
    if (int64_t(powerOf(me.world, me.userId)) < club->neededPower) return sendInfo(me, *club);
    const bool unchecked = request.fromPost && club->postUnchecked && now() < club->postEnds;
    const Joined::Result result = enter(me, *club, unchecked);
    if (request.fromPost) {
        JoinedFromPost m{};
        m.result = fromPost(result);
        m.wait = secondsUntil(ClubDay::of(me).mayJoin);
        return me.send(m);
    }
    Joined m{};
    m.result = result;
    m.wait = secondsUntil(ClubDay::of(me).mayJoin);
    me.send(m);
}

// The functions that `whenDissolved` has added.
std::vector<std::function<void(World&, int32_t)>>& dissolveListeners() {
    static std::vector<std::function<void(World&, int32_t)>> all;
    return all;
}

void dissolve(World& world, int32_t id) {
    std::erase_if(clubs(world).all, [=](const Club& club) { return club.id == id; });
    for (const auto& forget : dissolveListeners()) forget(world, id);
}

void leave(Account& me, const GuildUserRequest& request) {  // message 2214
    using Result = GuildResult::Leave;
    const auto respond = [&](int32_t result) { me.send(GuildResult{{2215}, result}); };
    Club* club = clubOf(me);
    const ClubMember* leaver = club ? club->find(request.userId) : nullptr;
    if (!leaver) return;
    const ClubMember& mine = *club->find(me.userId);
    if (leaver == &mine) {
        if (mine.job == JobLeader && club->members.size() > 1) return respond(Result::LeaderStays);
    } else if (!isManager(&mine) || leaver->job == JobLeader || leaver->job == mine.job) {
        return respond(Result::NotAllowed);
    }

    tellClub(me.world, *club, newsAbout(me.world, request.userId, News::Left));
    if (Account* gone = me.world.find(request.userId)) {
        ClubDay::of(*gone).mayJoin = now() + seconds(Hour);
        gone->get<Purse>()[GuildWealth] = 0;
    }
    std::erase_if(club->members, [&](const ClubMember& m) { return m.userId == request.userId; });
    if (club->members.empty())
        dissolve(me.world, club->id);
    else
        tellRecord(me.world, *club);
    respond(Result::Done);
}

// Refusals that a player wasn't told yet, since he was offline. He is told at his next login, unless he is in
// a guild by then.
struct ClubRefusals {
    std::vector<int32_t> by;  // ids of the guilds
    auto fields() { return std::tie(by); }
};

// Tells a player who has refused him. He may have the list of guilds open, so the text runs in front of it.
void tellRefusals(Account& me) {
    const std::vector<int32_t> refusals = std::exchange(me.get<ClubRefusals>().by, {});
    if (refusals.empty() || clubOf(me)) return;
    const std::string words(translationOf("%s can't take you in just now. Try another club!"));
    for (int32_t id : refusals)
        if (const Club* club = clubs(me.world).find(id))
            showInFront(me, engine::formatText(words, std::string(translationOf(club->name))));
    sendOwn(me);  // lets him apply there again
}

void refuse(World& world, const Club& club, int64_t userId) {
    Account* refused = world.find(userId);
    if (!refused || isSimulated(userId)) return;
    refused->get<ClubRefusals>().by.push_back(club.id);
    if (!refused->online) return;
    const LanguageScope him(refused->language);
    tellRefusals(*refused);
}

// Returns a `GuildResult::Decide`.
int32_t acceptApplicant(World& world, Club& club, int64_t userId) {
    using Result = GuildResult::Decide;
    if (clubs(world).of(userId)) return Result::InGuild;
    if (club.isFull()) {
        club.applicants.push_back(userId);  // he can be accepted later
        return Result::Full;
    }
    welcome(world, club, userId);
    return Result::Done;
}

void decide(Account& me, const MSG_REQUEST_DEALCONSORTIAAUTHUSER& request) {  // message 2292
    Club* club = clubOf(me);
    if (!club || !isReviewer(club->find(me.userId)) || !std::erase(club->applicants, request.userId)) return;
    int32_t result = GuildResult::Decide::Done;
    if (request.accept)
        result = acceptApplicant(me.world, *club, request.userId);
    else
        refuse(me.world, *club, request.userId);
    me.send(GuildResult{{2293}, result});
    tellReviewers(me.world, *club);
}

// --- Invitations

void sendInvitation(const Club& club, Account& to) {  // message 2244
    MSG_RESP_CONSORTIAINVITE letter{};
    letter.invited = to.userId;
    letter.guildId = club.id;
    letter.neededPower = club.neededPower;
    setText(letter.name, club.name);
    letter.guild = summaryOf(to.world, club);
    letter.season = club.season;
    to.send(letter);
}

// Guilds whose invitations the player hasn't answered. While he has no guild, he is sent them again at each
// login.
struct ClubLetters {
    std::vector<int32_t> from;
    auto fields() { return std::tie(from); }
};

using Invited = MSG_RESP_CONSORTIAINVITEPLAYER;

// Returns `Sent` if the player may invite the other player to his guild.
Invited::Result checkInvitation(Account& me, Account& other) {
    Club* club = clubOf(me);
    if (!club || !isManager(club->find(me.userId))) return Invited::NotAllowed;
    if (clubOf(other)) return Invited::InGuild;
    if (club->isFull()) return Invited::Full;
    return hasApplied(*club, other.userId) ? Invited::AskedAlready : Invited::Sent;
}

void invite(Account& me, const GuildUserRequest& request) {  // message 2254
    Account* other = me.world.find(request.invited);
    if (!other) return;
    Invited m{};
    m.result = checkInvitation(me, *other);
    me.send(m);
    if (m.result != m.Sent) return;
    Club* club = clubOf(me);
    if (isSimulated(other->userId)) {  // a simulated player applies at once
        club->applicants.push_back(other->userId);
        return tellReviewers(me.world, *club);
    }
    if (!mayAsk(me, *other)) return;
    // Players decide themselves. If the player is offline, he is asked at his next login.
    auto& letters = other->get<ClubLetters>().from;
    if (std::ranges::find(letters, club->id) == letters.end()) letters.push_back(club->id);
    sendInvitation(*club, *other);
}

// Returns a `GuildResult::Accept`.
int32_t acceptInvitation(Account& me, int32_t guildId) {
    using Result = GuildResult::Accept;
    if (clubOf(me)) return Result::InGuild;
    Club* club = clubs(me.world).find(guildId);
    if (!club) return Result::NotPossible;
    constexpr bool unchecked = true;
    switch (enter(me, *club, unchecked)) {
        case Joined::Full: return Result::Full;
        case Joined::TooEarly: return Result::TooEarly;
        case Joined::In:
        case Joined::Applied: break;  // `Applied` is only returned without `unchecked`
    }
    return Result::In;
}

void answerInvitation(Account& me, const MSG_REQUEST_DEALCONSORTIAINVITE& request) {  // message 2300
    // `PanLidChoir` invites all players, without an entry in their `ClubLetters`.
    const bool isInvited =
        std::erase(me.get<ClubLetters>().from, request.guildId) || request.guildId == PanLidChoir;
    if (!request.refuse && isInvited) me.send(GuildResult{{2301}, acceptInvitation(me, request.guildId)});
}

// If a guild's leader is simulated, he accepts applicants until the guild is full, and refuses the others.
// Otherwise simulated players without a guild apply from time to time.
void simulateApplicants(World& world, Club& club) {
    if (!club.applicantsDue || now() < club.applicantsDue) return;
    if (isSimulated(club.leader()->userId)) {
        club.applicantsDue = 0;
        // A copy, since `welcome` changes the list.
        for (const std::vector<int64_t> waiting = club.applicants; int64_t userId : waiting) {
            if (clubs(world).of(userId)) continue;
            if (!club.isFull()) {
                welcome(world, club, userId);
            } else {
                std::erase(club.applicants, userId);
                refuse(world, club, userId);
                tellReviewers(world, club);
            }
        }
        return;
    }
    const bool hasPost = club.applicantsDue < club.postEnds;
    // Counted from the last application, so that players also apply while no real player is online.
    const double next = club.applicantsDue + seconds((hasPost ? 5 : 20) * Minute);
    const bool hasRoom = club.applicants.size() < MostApplicants && !club.isFull();
    club.applicantsDue = hasRoom ? next : std::max(next, now());
    if (!hasRoom) return;
    // Begins with the last villagers, since the first ones are in guilds from the beginning (GuildClubs.cpp).
    for (int64_t userId = FirstVillager + World::Villagers - 1; userId >= FirstVillager; --userId) {
        const bool mayApply = !hasApplied(club, userId) && !clubs(world).of(userId) &&
                              int64_t(powerOf(world, userId)) >= club.neededPower;
        if (!mayApply) continue;
        if (hasPost && club.postUnchecked) return welcome(world, club, userId);
        club.applicants.push_back(userId);
        return tellReviewers(world, club);
    }
}

}  // namespace

void tellReviewers(World& world, const Club& club) {
    for (Account* player : world.players()) {
        const LanguageScope him(player->language);
        if (clubOf(*player) == &club) sendApplicants(*player, {});
    }
}

void whenDissolved(std::function<void(World&, int32_t)> forget) {
    dissolveListeners().push_back(std::move(forget));
}

void InstallGuildMembers() {
    on(sendMembers);
    on(2214, leave);
    on(join);
    on(2254, invite);
    on(2290, sendApplicants);
    on(decide);
    on(answerInvitation);
    atLogin([](Account& me) {
        sendApplicants(me, {});  // who has applied meanwhile
        // This small guild invites all players who have none.
        if (Club* club = clubs(me.world).find(PanLidChoir); club && !clubOf(me)) sendInvitation(*club, me);
        auto& letters = me.get<ClubLetters>().from;
        std::erase_if(letters, [&](int32_t id) { return !clubs(me.world).find(id); });
        for (int32_t id : letters)
            if (!clubOf(me)) sendInvitation(*clubs(me.world).find(id), me);
        tellRefusals(me);
    });
    eachStep([](Account& me) {
        me.get<ClubVisit>().last = now();
        for (Club& club : clubs(me.world).all) simulateApplicants(me.world, club);
    });
}

}  // namespace sample
