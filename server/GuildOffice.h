// Shared by the files about guilds: Guild.cpp, GuildMembers.cpp (members and applicants), GuildVote.cpp (the
// leader), GuildPosts.cpp (calls for members), GuildGifts.cpp (donations), and by other features. The
// functions without another file's name are in Guild.cpp.
#pragma once

#include "server/Guild.h"

namespace sample {

// What the player has given his guild, and when he may join the next one.
struct ClubDay {
    int64_t day = 0;          // the day, as in `today()`, for which the next two values count
    bool checkedIn = false;   // whether the player has checked in
    int32_t donated = 0;      // keepsakes that he has donated
    double mayJoin = 0;       // from this time on he may join another guild
    int32_t everDonated = 0;  // keepsakes and name plates, on all days

    // Returns the player's values. At the first call of a day, those of the last day are reset
    // (GuildGifts.cpp).
    static ClubDay& of(Account& me);
};

struct ClubVisit {
    double last = 0;  // when the player was last online; 0: not yet
};

// Leaves a gift for all members if `member` is one of the first three who check in on a day
// (GuildWelfare.cpp).
void leaveGift(Account& member);

uint32_t powerOf(World& world, int64_t userId);    // the player's battle power; 0 for unknown ids
std::string nameOf(World& world, int64_t userId);  // empty for unknown ids
// These return false for a null pointer, which `Club::find` returns for players who aren't members.
bool isManager(const ClubMember* member);   // the leader and the vice leaders
bool isReviewer(const ClubMember* member);  // may accept applicants

// Returns what everybody can see of a guild.
MSG_RESP_RANKCONSORTIA_TEMP summaryOf(World& world, const Club& club);
// Sends a player all values of his guild, or that he has none.
void sendOwn(Account& me);
// Sends a player a guild's summary, and its results in battles.
void sendInfo(Account& me, const Club& club);
// Sends the guild's values (`sendOwn`) to those of its members who are real players.
void tellRecord(World& world, const Club& club);
// Sends the applicants to the members who may accept them (GuildMembers.cpp).
void tellReviewers(World& world, const Club& club);

}  // namespace sample
