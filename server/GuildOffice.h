// Shared by the files about guilds: Guild.cpp, GuildMembers.cpp (members and applicants), GuildVote.cpp (the
// leader), GuildPosts.cpp (calls for members), GuildGifts.cpp (donations), and by other features.
#pragma once

#include "server/Guild.h"

namespace sample {

// What the player has done for his guild today, and when he may join the next one.
struct ClubDay {
    int64_t day = 0;         // day of the next two values
    bool checkedIn = false;  // whether the player has signed in
    int32_t donated = 0;     // keepsakes that he has donated
    double mayJoin = 0;      // when he may join another guild
    int32_t helps = 0;       // keepsakes and name plates that he has ever donated

    static ClubDay& of(Account& me);
};

struct ClubVisit {
    double last = 0;  // when the player was last online
};

// Leaves a gift for all members if `member` is one of the first three who sign in on a day
// (GuildWelfare.cpp).
void leaveGift(Account& member);

uint32_t powerOf(World& world, int64_t userId);
std::string nameOf(World& world, int64_t userId);
bool isManager(const ClubMember* member);   // the leader and the vice leaders
bool isReviewer(const ClubMember* member);  // may accept applicants

MSG_RESP_RANKCONSORTIA_TEMP summaryOf(World& world, const Club& club);
// Sends a player all values of his guild, or that he has none.
void sendOwn(Account& me);
// Sends a player what everybody can see of a guild.
void sendInfo(Account& me, const Club& club);
// Calls `sendOwn` for the members who are real players.
void tellRecord(World& world, const Club& club);

}  // namespace sample
