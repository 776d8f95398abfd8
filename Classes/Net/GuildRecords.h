// Messages about guilds: members and applicants, entries in lists of guilds, and news for all members.
#pragma once

#include "Classes/Net/GuildRecord.h"

// A member's office. A title with the id `JobReviewer` (`T_ConsortiaJob`) lets its members accept applicants.
enum GuildJob : uint8_t { JobNone = 0, JobLeader = 1, JobVice = 2, JobReviewer = 3 };

struct MSG_RESP_CONSORTIAMEMBER_TEMP {
    static constexpr uint8_t Offline = 255;

    char name[32];
    int32_t battlePower;
    int32_t contribution;  // keepsakes that he has donated to the guild
    int64_t userId;
    int32_t services;  // each is worth 10 points of `contribution`
    uint8_t unused52;
    uint8_t daysAway;
    uint8_t online;  // `Offline`, or another value
    uint8_t job;     // a `GuildJob`

    int32_t merit() const { return contribution + 10 * services; }  // decides on the member's title
};
static_assert(sizeof(MSG_RESP_CONSORTIAMEMBER_TEMP) == 56);

// What everybody can see of a guild.
struct MSG_RESP_RANKCONSORTIA_TEMP {
    char name[32];
    uint8_t unused32[32];
    int32_t guildId;
    int32_t rank;  // the guild's place among all guilds by battle power, from 1
    int32_t wealth;
    int32_t battlePower;  // battle power of all members together
    int32_t neededPower;  // battle power that applicants need
    uint8_t unused84;
    uint8_t members, maxMembers;
    uint8_t banner;
};
static_assert(sizeof(MSG_RESP_RANKCONSORTIA_TEMP) == 88);

// The guild's results.
struct GuildSeason {
    int32_t boss;         // id of the last boss that came; 0: none yet
    int32_t battleScore;  // points
    int32_t territoryScore;
    uint8_t territoryRank;  // 0: no points
    uint8_t battleRank;     // 0: no points
    uint16_t flameRank;
};
struct MSG_RESP_RANKCONSORTIA_TEMP_EX {
    int32_t guildId;
    GuildSeason season;
};
static_assert(sizeof(MSG_RESP_RANKCONSORTIA_TEMP_EX) == 20);

struct GuildApplicant {
    char name[32];
    int64_t userId;
    int32_t battlePower;
    uint8_t unused44[4];
};
static_assert(sizeof(GuildApplicant) == 48);

struct GuildCandidate {  // in the election of a leader
    char name[32];
    int64_t userId;
    uint8_t unused40[4];
    int32_t contribution;
    uint16_t votes;
    uint8_t unused50[6];
};
static_assert(sizeof(GuildCandidate) == 56);

struct GuildPost {  // a call for new members
    int32_t guildId;
    int32_t neededPower;
    char name[32];
    int32_t spent;  // what the guild has paid for the post
    uint8_t members, maxMembers;
    uint8_t banner;
    uint8_t unused47[5];
};
static_assert(sizeof(GuildPost) == 52);

// A guild invites the player to join.
struct MSG_RESP_CONSORTIAINVITE {
    Head<MSG_RESP_CONSORTIAINVITE, 2244> head;
    uint8_t unused4[4];
    int64_t invited;  // the player's own id
    uint8_t unused16[8];
    int32_t guildId;
    int32_t neededPower;
    char name[32];  // name of the guild
    MSG_RESP_RANKCONSORTIA_TEMP guild;
    GuildSeason season;
};
static_assert(sizeof(MSG_RESP_CONSORTIAINVITE) == 168);

// One of the guild's own heroes, who defend its domain.
struct MSG_RESP_GUILD_HERO_INFO_TEMP {
    int32_t experience;
    uint32_t skillExperience;
    uint32_t starPoints;
    uint16_t id;    // the number with which buildings and requests refer to this hero
    uint16_t hero;  // the hero's id in the tables
    uint16_t talent;
    uint16_t site;  // the building where it is posted; 0: none
    uint8_t unused20[4];
};
static_assert(sizeof(MSG_RESP_GUILD_HERO_INFO_TEMP) == 24);

// News for the members of a guild. Features register for them in GuildNews.h.
struct MSG_RESP_CONSORTIACHATBRO {
    enum Kind : uint8_t {
        Joined = 0,
        Left = 1,
        Donated = 2,
        Edited = 3,
        NewLeader = 4,
        BuffRaised = 6,
        BossOpened = 7,
        BossOver = 8,
        JobChanged = 9,
        WealthChanged = 10,  // no other value has changed
        BossTimeSet = 11,
        FlameLit = 12,
        GiftWaits = 13,  // the guild has won a defence: members can collect its reward
        DomainBuilding = 14,
        RenameItems = 15,  // a member has donated name plates
        Renamed = 16,
        HeroJoined = 21,    // also sent when a hero changes
        DefendValues = 22,  // the state of the defence has changed
        KindCount = 23,
    };

    Head<MSG_RESP_CONSORTIACHATBRO, 2257> head;
    int32_t guildId;
    int64_t userId;    // the member who has done it, or whom it concerns; for `NewLeader` the old leader
    int64_t secondId;  // the new leader
    char name[32];     // of `userId`; for `Renamed` the guild's new name, for `BossOver` the best attacker's
    char secondName[32];
    char notice[256];
    int32_t amount;  // for `Donated`: how many keepsakes
    int32_t wealth;  // the guild's wealth; all news contain the guild's `wealth`, `level` and `banner`
    int32_t neededPower;
    uint8_t kind;  // a `Kind`
    uint8_t banner;
    uint8_t level;  // counts from 0
    uint8_t unused359;
    uint16_t value;  // a buff's id, or the boss's time in half hours since midnight
    uint8_t job;     // for `JobChanged`: the member's new office
    uint8_t unused363;
    struct {  // for `DomainBuilding`, with the values of `MSG_RESP_DOMAIN_BUILDINFO_TEMP`
        uint16_t x, y, id;
        uint8_t kind, level;
        uint8_t operation;  // a `DomainOperation`
        uint8_t unused;
        uint16_t value;
    } building;
    int32_t renameItems;
    uint8_t unused380[2];
    // Fields that begin with "defend" are only set for `DefendValues`; GuildRecord.h explains them.
    uint16_t defendLevel;
    int32_t buildingTime;  // for `DomainBuilding`: seconds until the work on it is finished
    uint16_t defendReward;
    uint16_t defendFights;
    int32_t defendRecordTime;
    int32_t defendRecordVideo;
    MSG_RESP_GUILD_HERO_INFO_TEMP hero;  // for `HeroJoined`
    uint16_t defendRecordLevel;
    uint8_t unused426[6];
};
static_assert(sizeof(MSG_RESP_CONSORTIACHATBRO) == 432 && offsetof(MSG_RESP_CONSORTIACHATBRO, kind) == 356 &&
              offsetof(MSG_RESP_CONSORTIACHATBRO, building) == 364 &&
              offsetof(MSG_RESP_CONSORTIACHATBRO, renameItems) == 376 &&
              offsetof(MSG_RESP_CONSORTIACHATBRO, defendReward) == 388 &&
              offsetof(MSG_RESP_CONSORTIACHATBRO, hero) == 400);
