// The guilds: members, jobs, wealth, votes and calls for members. On the screen and in most of this code they
// are clubs.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/GuildMessages.h"
#include "server/Account.h"

namespace sample {

struct ClubMember {
    int64_t userId = 0;
    int32_t contribution = 0;
    uint8_t job = 0;       // GuildJob
    uint8_t daysAway = 0;  // for simulated members: how long they have been offline
};

struct Club {
    int32_t id = 0;
    std::string name, notice;
    uint8_t banner = 37, level = 0;  // the level counts from 0
    int32_t neededPower = 0,         // battle power that applicants need
        wealth = 0,                  // the guild's money
        renameItems = 0;             // donated name plates, which pay for renaming the guild
    GuildSeason season{};
    bool asksFirst = false;  // applicants wait until a member accepts them
    std::vector<ClubMember> members;
    std::vector<int64_t> applicants;
    // When a simulated player applies next, or a simulated leader accepts the applicants; 0: no time is set.
    double nextVisitor = 0;
    // The call for members on the notice board. If it is `postUnchecked`, players who answer it needn't be
    // accepted.
    double postEnds = 0;
    int32_t postCost = 0;  // wealth that was paid for it: the most expensive calls are listed first
    bool postUnchecked = false;
    // The vote about the leader, while one runs.
    double voteEnds = 0;
    std::map<int64_t, int64_t> votes;  // whom each member has chosen
    auto fields() {
        return std::tie(id, name, notice, banner, level, neededPower, wealth, renameItems, season, asksFirst,
                        members, applicants, nextVisitor, postEnds, postCost, postUnchecked, voteEnds, votes);
    }

    ClubMember* find(int64_t userId);
    ClubMember* leader();
    int limit() const;  // the most members that it can have
    void beginVote(double ends);
    int64_t battlePower(World& world) const;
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

    Club* find(int32_t id);
    Club* of(int64_t userId);  // null: the player has no guild
};

// How many pledges a member gets for helping his guild. He can spend them in its shop.
enum PledgesFor { ThiefStopped = 10, NightHeld = 20, WarFought = 30 };

Clubs& clubs(World& world);
Club* clubOf(Account& me);
// Adds a function that is called when a guild has lost its last member.
void whenDissolved(std::function<void(World& world, int32_t club)> forget);
// Deletes a feature's data about a guild together with the guild. It has to be in World::sharedData().
template <class Kept, class T>
void deleteWithGuild(std::map<int32_t, T> Kept::*byClub) {
    whenDissolved(
        [byClub](World& world, int32_t club) { (world.sharedData().get<Kept>().*byClub).erase(club); });
}
bool hasBoss(World& world, const Club& club);  // whether the guild has a boss that can be fought now
// Bosses for whom the founder was paid today count as fought by his new guild, too.
void markFoughtBosses(Account& founder, const Club& club);
std::vector<uint8_t> raisedBuffs(World& world, const Club& club);  // ids of its buffs above the first level
// Pays a member in pledges, and brings his guild's next chest closer.
void earnPledges(Account& member, int pledges);
int donationsOf(Account& me);  // keepsakes and name plates that he has ever donated to guilds
// Adds news to the guild's chat, if they are of a kind that is told there.
void storeNews(World& world, const Club& club, const MSG_RESP_CONSORTIACHATBRO& news);
// Sends news to the members who are online. `fill` sets what differs from member to member.
void tellClub(World& world, const Club& club, MSG_RESP_CONSORTIACHATBRO news,
              const std::function<void(Account&, MSG_RESP_CONSORTIACHATBRO&)>& fill = {});

}  // namespace sample
