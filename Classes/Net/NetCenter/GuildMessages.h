// Requests about guilds, and their answers.
#pragma once

#include <span>
#include <string>

#include "Classes/Net/GuildRecords.h"

// --- Requests

struct MSG_REQUEST_CONSORTIA {  // 2202: requests the guild's notice; 2374: its values and results
    Head<MSG_REQUEST_CONSORTIA, 2202, 2374> head;
    uint32_t sequence;
    int64_t userId;  // the player's own id; 0 in message 2202
    int32_t guildId;
    uint8_t unused20[4];
};
struct MSG_REQUEST_CONSORTIAPAGE {  // 2275: requests candidates of the vote; 2290: requests applicants
    Head<MSG_REQUEST_CONSORTIAPAGE, 2275, 2290> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t page;  // from 0, as in all requests here
    uint8_t unused20[4];
};
// What a member donates to the guild. The sample servers refuse `OtherPresent`.
enum GuildPresent : int32_t { OtherPresent = 0, PresentKeepsakes = 1, PresentRenameItems = 2 };
struct MSG_REQUEST_CONSORTIAPRESENT {
    Head<MSG_REQUEST_CONSORTIAPRESENT, 2212> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t kind, amount;  // `kind`: a GuildPresent
};
// 2214: removes a member, or leaves; 2221: makes a member the leader; 2254: invites a player; 2277: votes.
struct GuildUserRequest {
    MsgHead head;
    uint32_t sequence;
    int64_t invited;  // only in message 2254
    int64_t userId;   // the member whom it is about; in message 2254 the player's own id
};
static_assert(sizeof(MSG_REQUEST_CONSORTIA) == 24 && sizeof(MSG_REQUEST_CONSORTIAPAGE) == 24 &&
              sizeof(MSG_REQUEST_CONSORTIAPRESENT) == 24 && sizeof(GuildUserRequest) == 24);

struct MSG_REQUEST_CONSORTIAMYSELF {  // 2206: requests the own guild's values; 2309: checks in for today
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
};
struct MSG_REQUEST_CREATECONSORTIA {
    Head<MSG_REQUEST_CREATECONSORTIA, 2204> head;
    uint32_t sequence;
    uint8_t unused8[8];
    char name[32];
    char notice[256];
    int32_t neededPower;
    uint8_t banner;
    uint8_t unused309[3];
};
static_assert(sizeof(MSG_REQUEST_CREATECONSORTIA) == 312);

struct MSG_REQUEST_CONSORTIAMEMBER {
    // The screen that requests the members. The answer repeats it.
    enum Asker : int32_t { MyGuild = 0, OtherGuild = 2 };

    Head<MSG_REQUEST_CONSORTIAMEMBER, 2208> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t page, guildId, asker;
    uint8_t unused28[4];
};
static_assert(sizeof(MSG_REQUEST_CONSORTIAMEMBER) == 32);

struct MSG_REQUEST_EDITCONSORTIA {
    Head<MSG_REQUEST_EDITCONSORTIA, 2210> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t neededPower;
    uint8_t banner;
    char notice[256];
    uint8_t unused277[3];
};
static_assert(sizeof(MSG_REQUEST_EDITCONSORTIA) == 280);

struct MSG_REQUEST_CONSORTIASETJOB {
    Head<MSG_REQUEST_CONSORTIASETJOB, 2219> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int64_t userId;
    uint8_t job;   // `JobVice` or `JobNone`
    uint8_t none;  // 1 if `job` is `JobNone`
    uint8_t unused26[6];
};
static_assert(sizeof(MSG_REQUEST_CONSORTIASETJOB) == 32);

struct MSG_REQUEST_JOINCONSORTIA {
    Head<MSG_REQUEST_JOINCONSORTIA, 2228> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t guildId;  // `NoGuild`: only requests the record of the player's own guild
    uint8_t unused20[4];
    uint8_t fromPost;  // 1: the player answers the guild's call for members
    uint8_t unused25[7];
};
static_assert(sizeof(MSG_REQUEST_JOINCONSORTIA) == 32);

struct MSG_REQUEST_RANKCONSORTIA {
    // `ByPower` and `ByWealth` are for the ranking; the others are for lists of guilds to join. The partner's
    // edition requests `PartnerList` in place of `List`.
    enum Kind : int32_t { ByPower = 0, ByWealth = 1, PartnerList = 2, ByName = 3, List = 4 };

    Head<MSG_REQUEST_RANKCONSORTIA, 2241> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int32_t kind, page;
    char name[32];
};
static_assert(sizeof(MSG_REQUEST_RANKCONSORTIA) == 56);

struct MSG_REQUEST_DEALCONSORTIAAUTHUSER {  // accepts or refuses an applicant
    Head<MSG_REQUEST_DEALCONSORTIAAUTHUSER, 2292> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int64_t userId;
    int32_t accept;
    uint8_t unused28[4];
};
struct MSG_REQUEST_DEALCONSORTIAINVITE {  // accepts or refuses a guild's invitation
    Head<MSG_REQUEST_DEALCONSORTIAINVITE, 2300> head;
    uint32_t sequence;
    int32_t refuse;
    uint8_t unused12[4];
    int64_t userId;
    int32_t guildId;
    uint8_t unused28[4];
};
static_assert(sizeof(MSG_REQUEST_DEALCONSORTIAAUTHUSER) == 32 &&
              sizeof(MSG_REQUEST_DEALCONSORTIAINVITE) == 32);

struct MSG_REQUEST_EDITCONSORTIANAME {
    Head<MSG_REQUEST_EDITCONSORTIANAME, 2307> head;
    uint32_t sequence;
    uint8_t unused8[8];
    char name[32];
};
static_assert(sizeof(MSG_REQUEST_EDITCONSORTIANAME) == 48);

struct MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH {  // publishes a call for members
    Head<MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH, 2370> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint8_t unused20[4];
    int32_t wealth;  // what the guild pays for it
    int32_t neededPower;
    uint8_t unchecked;  // 1: players who answer the call needn't be accepted
    uint8_t unused33[7];
};
struct MSG_REQUEST_CONSORTIARECRUITMENTINFO {  // requests the calls for members of all guilds
    Head<MSG_REQUEST_CONSORTIARECRUITMENTINFO, 2372> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId, page;
    uint8_t unused24[8];
};
static_assert(sizeof(MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH) == 40 &&
              sizeof(MSG_REQUEST_CONSORTIARECRUITMENTINFO) == 32);

// In these functions, pages count from 0, and `neededPower` is the battle power that applicants need.

void RequestConsortiaProclaim(int32_t guildId);  // requests the guild's notice
void RequestCreateConsortia(const std::string& name, const std::string& notice, uint8_t banner,
                            int32_t neededPower);
void RequestConsortiaMySelf();  // requests the record of the player's own guild
void RequestConsortiaMember(int32_t guildId, int32_t page,
                            MSG_REQUEST_CONSORTIAMEMBER::Asker asker = MSG_REQUEST_CONSORTIAMEMBER::MyGuild);
void RequestEditConsortia(int32_t neededPower, uint8_t banner, const std::string& notice);
// Returns false if an equal request still waits for its answer.
bool RequestConsortiaPresent(GuildPresent kind, int32_t amount);
void RequestConsortiaDelMember(int64_t userId);             // with the player's own id he leaves the guild
void RequestConsortiaSetJob(int64_t userId, GuildJob job);  // `JobVice` or `JobNone`
void RequestConsortiaGiven(int64_t userId);                 // makes this member the new leader
// Applies to a guild. `fromPost`: answers its call for members. With `NoGuild`, it only requests the record
// of the player's own guild.
void RequestJoinConsortia(int32_t guildId, bool fromPost = false);
void RequestRankConsortia(int32_t page, MSG_REQUEST_RANKCONSORTIA::Kind kind,
                          const std::string& name = {});  // `name`: a part of it, for `ByName`
void RequestConsortiaInvitePlayer(int64_t userId);
void RequestConsortiaVoteInfo(int32_t page);  // requests the candidates in the vote for a leader
void RequestConsortiaVote(int64_t candidate);
void RequestConsortiaAuthUser(int32_t page);                     // requests the applicants
void RequestDealConsortiaAuthUser(int64_t userId, bool accept);  // accepts or refuses an applicant
void RequestDealConsortiaInvite(int32_t guildId, bool accept);   // accepts or refuses a guild's invitation
void RequestEditConsortiaName(const std::string& name);
void RequestConsortiaCheckIn();
// Publishes a call for members, for which the guild pays `wealth`. `unchecked`: players who answer it needn't
// be accepted.
void RequestConsortiaRecruiMentPublish(int32_t wealth, int32_t neededPower, bool unchecked);
void RequestConsortiaRecruiMentInfo(int32_t page);              // requests the calls of all guilds
void RequestConsortiaInfo(int32_t guildId);                     // requests the guild's values and results
void RequestInvite(int32_t guildId, const std::string& words);  // posts the invitation on the chat's board

// --- Replies

// A short answer. Each message has results of its own; `resultTexts` in Logic/Guild/Guild.cpp needs a text
// for each refusal.
struct GuildResult {
    struct Edit {  // 2211: the settings are changed
        enum : int32_t { Done = 0, NotAllowed = 1, TooPoor = 2 };
    };
    struct Leave {  // 2215: a member leaves or is removed
        enum : int32_t {
            Done = 0,
            NotAllowed = 1,
            LeaderStays = 2,  // he can't leave while others are in the guild
            GuildsFightEachOther = 3,
            GuildFights = 4,  // this guild is in a fight
            TerritoryFoughtOver = 5
        };
    };
    struct SetJob {  // 2220: a member gets or loses an office
        enum : int32_t { Done = 0, NotPossible = 1 };
    };
    struct Decide {  // 2293: an applicant is accepted or refused
        enum : int32_t { Done = 0, Full = 1, InGuild = 2 };
    };
    struct Ask {  // 2294: any request about a guild
        enum : int32_t { GuildIsGone = 1 };
    };
    struct Accept {  // 2301: the player accepts an invitation
        enum : int32_t { In = 0, Full = 1, InGuild = 2, TooEarly = 3, NotPossible = 4 };
    };
    struct Rename {  // 2308: the guild gets another name
        enum : int32_t { Done = 0, NameTaken = 1, TooFewPlates = 3, BadName = 4 };
    };
    Head<GuildResult, 2211, 2215, 2220, 2293, 2294, 2301, 2308> head;
    int32_t result;
};

struct MSG_RESP_CONSORTIAPROCLAIM {  // a guild's notice
    Head<MSG_RESP_CONSORTIAPROCLAIM, 2203> head;
    int32_t guildId;
    uint8_t unused8[48];
    char notice[256];
};
static_assert(sizeof(MSG_RESP_CONSORTIAPROCLAIM) == 312);

struct MSG_RESP_CREATECONSORTIA {
    enum Result : int32_t {
        Founded = 0,
        NameTaken = 1,
        BadName = 2,
        InGuild = 3,
        BadNotice = 4,
        TooWeak = 5,
        TooPoor = 6
    };
    Head<MSG_RESP_CREATECONSORTIA, 2205> head;
    int32_t result;
    uint8_t unused8[8];
    int32_t guildId;
    char name[32];
    char notice[256];
    int32_t neededPower;
    uint8_t banner;
    uint8_t unused313[3];
    int32_t rankingPlace;
    int32_t rank;
};
static_assert(sizeof(MSG_RESP_CREATECONSORTIA) == 324);

struct MSG_RESP_CONSORTIAMEMBER {
    Head<MSG_RESP_CONSORTIAMEMBER, 2209> head;
    int32_t total;
    uint8_t unused8[8];
    int32_t page, guildId;
    int32_t count;
    int32_t asker;  // as in the request
    MSG_RESP_CONSORTIAMEMBER_TEMP members[10];
};
static_assert(sizeof(MSG_RESP_CONSORTIAMEMBER) == 592);

struct MSG_RESP_CONSORTIAPRESENT {
    enum Result : uint8_t { Given = 0, Refused = 1 };
    Head<MSG_RESP_CONSORTIAPRESENT, 2213> head;
    uint8_t unused4[12];
    int32_t kind;
    uint8_t unused20[4];
    uint8_t result;
};

struct MSG_RESP_JOINCONSORTIA2 {
    enum Result : int32_t { In = 0, Full = 1, Applied = 2, TooEarly = 3 };
    Head<MSG_RESP_JOINCONSORTIA2, 2229> head;
    int32_t result;
    uint8_t unused8[8];
    int32_t wait;  // for `TooEarly`: seconds until the player may join a guild
};

struct MSG_RESP_RANKCONSORTIA {
    Head<MSG_RESP_RANKCONSORTIA, 2242> head;
    uint8_t unused4[12];
    int32_t kind;  // as in the request
    int32_t page, total, count;
    MSG_RESP_RANKCONSORTIA_TEMP guilds[11];
};
static_assert(offsetof(MSG_RESP_RANKCONSORTIA, guilds) == 32);

struct MSG_RESP_CONSORTIAINVITEPLAYER {
    enum Result : uint8_t {
        Sent = 0,
        Full = 1,
        InGuild = 2,
        NotAllowed = 3,
        AskedAlready = 4,
        HasJustLeft = 5,
        CantJoinYet = 6
    };
    Head<MSG_RESP_CONSORTIAINVITEPLAYER, 2255> head;
    uint8_t unused4[20];
    uint8_t result;
};

struct MSG_RESP_CONSORTIAVOTEINFO {
    Head<MSG_RESP_CONSORTIAVOTEINFO, 2276> head;
    int32_t total;
    uint8_t unused8[8];
    int32_t page;
    int32_t seconds;  // until the vote ends
    int32_t voted;    // 1: the player has voted
    int32_t count;
    GuildCandidate candidates[17];
};
static_assert(offsetof(MSG_RESP_CONSORTIAVOTEINFO, candidates) == 32);

struct MSG_RESP_CONSORTIAVOTE {  // a member has voted for this candidate
    Head<MSG_RESP_CONSORTIAVOTE, 2278> head;
    uint8_t unused4[12];
    int64_t candidate;
};

struct MSG_RESP_CONSORTIAAUTHUSER {  // players who have applied to the guild
    Head<MSG_RESP_CONSORTIAAUTHUSER, 2291> head;
    int32_t count;
    uint8_t unused8[8];
    int32_t page, total;
    GuildApplicant applicants[20];
};
static_assert(offsetof(MSG_RESP_CONSORTIAAUTHUSER, applicants) == 24);

struct MSG_RESP_CONSORTIACHECKIN {
    Head<MSG_RESP_CONSORTIACHECKIN, 2310> head;
    int32_t result;  // 0: the player has checked in
    uint8_t unused8[16];
    int32_t wealth;  // the player's pledges
};

// The results of the guilds in the last `MSG_RESP_RANKCONSORTIA`.
struct MSG_RESP_RANKCONSORTIA_EX {
    Head<MSG_RESP_RANKCONSORTIA_EX, 2312> head;
    uint8_t kind, count;
    uint8_t unused6[18];
    MSG_RESP_RANKCONSORTIA_TEMP_EX guilds[50];
};
static_assert(offsetof(MSG_RESP_RANKCONSORTIA_EX, guilds) == 24);

struct MSG_RESP_CONSORTIA_RECRUITMENT_PUBLISH {
    enum Result : uint8_t { Published = 0, NotAllowed = 2, TooPoor = 5 };
    Head<MSG_RESP_CONSORTIA_RECRUITMENT_PUBLISH, 2371> head;
    uint8_t result;
};

struct MSG_RESP_CONSORTIA_RECRUITMENT_INFO {  // the calls for members of all guilds
    Head<MSG_RESP_CONSORTIA_RECRUITMENT_INFO, 2373> head;
    uint8_t unused4[12];
    int32_t total;
    // The own guild's post: seconds until it ends, and what the guild has paid for it.
    int32_t seconds, spent;
    int32_t page;
    uint8_t unchecked;  // the own guild's post: 1 if players who answer it needn't be accepted
    uint8_t count;
    uint8_t unused34[6];
    GuildPost posts[18];
};
static_assert(offsetof(MSG_RESP_CONSORTIA_RECRUITMENT_INFO, posts) == 40);

struct MSG_RESP_CONSORTIA_INFO {
    Head<MSG_RESP_CONSORTIA_INFO, 2375> head;
    uint8_t unused4[268];
    MSG_RESP_RANKCONSORTIA_TEMP guild;
    GuildSeason season;
};
static_assert(sizeof(MSG_RESP_CONSORTIA_INFO) == 376);

struct MSG_RESP_CONSORTIA_JOIN_FROM_RECRUITMENT {
    enum Result : uint8_t { In = 0, Applied = 3, TooEarly = 4, Full = 5 };
    Head<MSG_RESP_CONSORTIA_JOIN_FROM_RECRUITMENT, 2376> head;
    uint8_t unused4[16];
    int32_t wait;  // for `TooEarly`: seconds until the player may join a guild
    uint8_t result;
};

// Returns the entries of the list at the end of a record. Entries that the message was too short for are left
// out, whatever `count` is.
template <MessageRecord Record, class T, size_t N>
std::span<const T> arrived(const Record& record, const T (&list)[N], int64_t count) {
    const size_t begin = size_t(reinterpret_cast<const char*>(list) - reinterpret_cast<const char*>(&record));
    const size_t complete = record.head.length > begin ? (record.head.length - begin) / sizeof(T) : 0;
    return Message::entries(list, std::min(count, int64_t(complete)));
}
