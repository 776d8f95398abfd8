// What the files about a club's daily business share: Guild.cpp, who is in it (GuildMembers.cpp), who leads it
// (GuildVote.cpp), its call for members (GuildPosts.cpp), and what they give (GuildGifts.cpp).
#pragma once

#include "server/Guild.h"

namespace sample {

// What the player has done in his club today, and when he may join the next.
struct ClubDay {
    int64_t day = 0;
    bool checkedIn = false;
    int32_t donated = 0;
    double mayJoin = 0;
    int32_t helps = 0;  // ever

    static ClubDay& of(Account& me);
};

struct ClubVisit {
    double last = 0;  // when the player was here
};

void leaveGift(Account& member);  // for all in his club

uint32_t powerOf(World& world, int64_t userId);
std::string nameOf(World& world, int64_t userId);
bool isManager(const ClubMember* member);   // the leader and his vices
bool isReviewer(const ClubMember* member);  // who may let others in

MSG_RESP_RANKCONSORTIA_TEMP summaryOf(World& world, const Club& club);
void sendOwn(Account& me);  // 2207
void sendInfo(Account& me, const Club& club);  // 2375
void tellRecord(World& world, const Club& club);

}  // namespace sample
