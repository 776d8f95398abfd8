// What these files about guilds share: Guild.cpp, GuildMembers.cpp (members and applicants), GuildVote.cpp
// (the leader), GuildPosts.cpp (calls for members) and GuildGifts.cpp (donations).
#pragma once

#include "server/Guild.h"

namespace sample {

// What the player has done for his guild today, and when he may join the next one.
struct ClubDay {
    int64_t day = 0;
    bool checkedIn = false;
    int32_t donated = 0;
    double mayJoin = 0;
    int32_t helps = 0;  // all his donations, ever

    static ClubDay& of(Account& me);
};

struct ClubVisit {
    double last = 0;  // when the player was last online
};

void leaveGift(Account& member);  // for all members of his guild

uint32_t powerOf(World& world, int64_t userId);
std::string nameOf(World& world, int64_t userId);
bool isManager(const ClubMember* member);   // the leader and the vice leaders
bool isReviewer(const ClubMember* member);  // may accept applicants

MSG_RESP_RANKCONSORTIA_TEMP summaryOf(World& world, const Club& club);
void sendOwn(Account& me);                     // message 2207
void sendInfo(Account& me, const Club& club);  // message 2375
void tellRecord(World& world, const Club& club);

}  // namespace sample
