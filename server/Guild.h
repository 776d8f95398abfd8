// The valley's clubs: who is in which, what they own, and who may decide there.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/GuildMessages.h"
#include "server/Account.h"

namespace sample {

struct ClubMember {
    int64_t userId = 0;
    int32_t contribution = 0;
    uint8_t job = 0;
    uint8_t daysAway = 0;
};

struct Club {
    int32_t id = 0;
    std::string name, notice;
    uint8_t banner = 37, level = 0;  // the level counts from 0
    int32_t neededPower = 0, wealth = 0, renameItems = 0;
    GuildSeason season{};
    bool asksFirst = false;  // newcomers wait until somebody lets them in
    std::vector<ClubMember> members;
    std::vector<int64_t> applicants;
    double nextVisitor = 0;  // who knocks at the door
    // The call for members that hangs at the notice board.
    double postEnds = 0;
    int32_t postCost = 0;
    bool postUnchecked = false;
    // While a vote about the leader runs.
    double voteEnds = 0;
    std::map<int64_t, int64_t> votes;
    auto fields() {
        return std::tie(id, name, notice, banner, level, neededPower, wealth, renameItems, season, asksFirst,
                        members, applicants, nextVisitor, postEnds, postCost, postUnchecked, voteEnds, votes);
    }

    ClubMember* find(int64_t userId);
    ClubMember* leader();
    int limit() const;  // of members
    void beginVote(double ends);
    int64_t battlePower(World& world) const;
};

// All of them, in World::sharedData().
struct Clubs {
    explicit Clubs(Account&);
    std::vector<Club> all;
    int32_t lastId = 0;
    auto fields() { return std::tie(all, lastId); }

    Club* find(int32_t id);
    Club* of(int64_t userId);  // null: he is in none
};

// What a member's help brings him for the club's shop, in pledges of his own.
enum PledgesFor { ThiefStopped = 10, NightHeld = 20, WarFought = 30 };

Clubs& clubs(World& world);
Club* clubOf(Account& me);
// The last member has gone.
void whenDissolved(std::function<void(World& world, int32_t club)> forget);
// What a feature keeps of each club, in World::sharedData(), goes with the club.
template <class Kept, class T>
void deleteWithGuild(std::map<int32_t, T> Kept::*byClub) {
    whenDissolved(
        [byClub](World& world, int32_t club) { (world.sharedData().get<Kept>().*byClub).erase(club); });
}
bool hasBoss(World& world, const Club& club);  // to fight, right now
// Those who have paid its founder today don't come again because his club is a new one.
void markFoughtBosses(Account& founder, const Club& club);
std::vector<uint8_t> raisedBuffs(World& world, const Club& club);
// Pays him in pledges, and brings his club's next chest closer.
void earnPledges(Account& member, int pledges);
int donationsOf(Account& me);  // how much he has given to clubs
void keepNews(World& world, const Club& club, const MSG_RESP_CONSORTIACHATBRO& news);  // for the club's chat
// To those members who are playing.
// What differs from member to member is filled in for each.
void tellClub(World& world, const Club& club, MSG_RESP_CONSORTIACHATBRO news,
              const std::function<void(Account&, MSG_RESP_CONSORTIACHATBRO&)>& fill = {});

}  // namespace sample
