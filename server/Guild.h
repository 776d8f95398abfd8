// The guilds: members, jobs, wealth, votes and calls for members. On the screen and in most of this code they
// are clubs.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "Classes/Net/NetCenter/GuildMessages.h"
#include "server/Account.h"

namespace sample {

struct ClubMember {
    int64_t userId = 0;
    int32_t contribution = 0;
    uint8_t job = 0;       // GuildJob
    uint8_t daysAway = 0;  // for simulated members: how long they have been offline
};

// Times are in milliseconds, as `now()` returns them.
struct Club {
    int32_t id = 0;
    std::string name, notice;
    uint8_t banner = 37;
    uint8_t level = 0;        // counts from 0
    int32_t neededPower = 0;  // battle power that applicants need
    int32_t wealth = 0;       // the guild's money
    int32_t renameItems = 0;  // donated name plates, which pay for renaming the guild
    GuildSeason season{};
    bool asksFirst = false;  // applicants wait until a member accepts them
    std::vector<ClubMember> members;
    std::vector<int64_t> applicants;
    // When a simulated player applies next, or a simulated leader accepts the applicants; 0: no time is set.
    double applicantsDue = 0;
    // The call for members on the notice board.
    double postEnds = 0;
    int32_t postCost = 0;        // wealth that was paid for it: the most expensive calls are listed first
    bool postUnchecked = false;  // true: players who answer the call needn't be accepted
    // The vote about the leader.
    double voteEnds = 0;               // 0: there is no vote now
    std::map<int64_t, int64_t> votes;  // whom each member has chosen
    auto fields() {
        return std::tie(id, name, notice, banner, level, neededPower, wealth, renameItems, season, asksFirst,
                        members, applicants, applicantsDue, postEnds, postCost, postUnchecked, voteEnds,
                        votes);
    }

    ClubMember* find(int64_t userId);  // null: he isn't a member
    ClubMember* leader();
    int limit() const;  // the most members that it can have
    bool isFull() const { return int(members.size()) >= limit(); }
    void beginVote(double ends);
    int64_t battlePower(World& world) const;  // of all members together
};

// Ids of the guilds with which the servers start (GuildClubs.cpp).
enum FirstClub : int32_t {
    SoupClub = 1,
    DraughtExcluders = 2,
    UmbrellaSociety = 3,
    MothAndCandle = 4,
    PanLidChoir = 5,
};

// All guilds, in World::sharedData().
struct Clubs {
    explicit Clubs(Account&);
    std::vector<Club> all;
    int32_t lastId = 0;
    auto fields() { return std::tie(all, lastId); }

    Club* find(int32_t id);    // null: there is no such guild
    Club* of(int64_t userId);  // null: the player has no guild
};

// How many pledges a member gets for helping his guild. He can spend them in its shop.
enum PledgesFor { ThiefStopped = 10, NightHeld = 20, WarFought = 30 };

Clubs& clubs(World& world);
Club* clubOf(Account& me);  // null: the player has no guild
// Adds a function that is called when a guild has lost its last member.
void whenDissolved(std::function<void(World& world, int32_t club)> forget);
// Deletes a feature's data about a guild together with the guild. It has to be in World::sharedData().
template <class Kept, class T>
void deleteWithGuild(std::map<int32_t, T> Kept::*byClub) {
    whenDissolved(
        [byClub](World& world, int32_t club) { (world.sharedData().get<Kept>().*byClub).erase(club); });
}

// --- GuildBoss.cpp
bool hasBoss(World& world, const Club& club);  // whether the guild has a boss that can be fought now
// Bosses for whom the founder was paid today count as fought by his new guild, too.
void markFoughtBosses(Account& founder, const Club& club);

// --- GuildDomain.cpp, GuildWelfare.cpp and GuildGifts.cpp
std::vector<uint8_t> raisedBuffs(World& world, const Club& club);  // ids of its buffs above the first level
// Pays a member in pledges, and brings his guild's next chest closer.
void earnPledges(Account& member, int pledges);
int donationsOf(Account& me);  // keepsakes and name plates that he has ever donated to guilds

// --- News for the members
// Returns news about a member. His name in them stays in English until `tellClub` translates it for each
// reader.
MSG_RESP_CONSORTIACHATBRO newsAbout(World& world, int64_t userId, MSG_RESP_CONSORTIACHATBRO::Kind kind);
// Adds news to the guild's chat if the chat tells news of this kind. `tellClub` calls this function, which is
// in GuildChat.cpp.
void storeNews(World& world, const Club& club, const MSG_RESP_CONSORTIACHATBRO& news);
// Sends news to the members who are online. `fill` sets what differs from member to member.
void tellClub(World& world, const Club& club, MSG_RESP_CONSORTIACHATBRO news,
              const std::function<void(Account&, MSG_RESP_CONSORTIACHATBRO&)>& fill = {});

}  // namespace sample
