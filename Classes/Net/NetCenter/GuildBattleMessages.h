// Messages about battles between guilds: the current standings, the towns that the player can attack, and the
// results.
#pragma once

#include <algorithm>

#include "Classes/Net/Message.h"

// Why the servers refuse a request about guild battles. It is the `result` of their answers, unless a record
// has results of its own.
struct GuildBattleRefusal {
    enum CB_ERROR : uint8_t {
        None = 0,
        NotRunning = 1,
        GuildIsGone = 2,
        NotQualified = 3,
        NoMembers = 4,
        NoRanks = 5,
        TargetIsGone = 6,
        TargetIsHome = 7,
        NoAttackLeft = 8,
        TargetIsFought = 9,
        NoReward = 10,
    };
};

constexpr size_t GuildOpponents = 4;  // the other guilds of a group

#pragma pack(push, 4)
struct ConsortiaBattleOpponentConsortia {
    uint32_t guildId, score, battlePower;
    char name[32];
    uint8_t banner;
    uint8_t unused45[3];
};

// --- Standings and reports

struct MSG_RESP_CONSORTIA_BATTLE_TIME {
    Head<MSG_RESP_CONSORTIA_BATTLE_TIME, 3101> head;
    uint8_t unused4[4];
    int64_t userId;
    uint32_t honor, score;  // rewards that the player can collect
    uint32_t seconds;       // until this season ends, or the next one begins
    uint8_t runs;           // 1: a season runs; 0: the pause after it
    uint8_t unused29[3];
};

struct MSG_RESP_CONSORTIA_BATTLE_INFO {
    Head<MSG_RESP_CONSORTIA_BATTLE_INFO, 3103> head;
    uint8_t unused4[4];
    int64_t userId;
    // `guildReward`: for each member who has points, in addition to his own.
    uint32_t guildScore, ownScore, guildReward;
    uint8_t result;  // a `GuildBattleRefusal`: why the guild doesn't take part
    uint8_t used;    // attacks that the player has used
    uint8_t beatenCount;
    uint8_t unused31;
    int64_t beaten[10];  // players whom he has beaten: he can't attack them again
    ConsortiaBattleOpponentConsortia opponents[GuildOpponents];
};

struct MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE {  // results of the last season
    static constexpr uint8_t NoRanking = 4;

    Head<MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE, 3116> head;
    uint8_t unused4[4];
    int64_t userId;
    uint32_t guildScore, ownScore;
    uint8_t result;  // `NoRanking`, or a `GuildBattleRefusal`
    uint8_t unused25[3];
    ConsortiaBattleOpponentConsortia opponents[GuildOpponents];
};

struct GuildBattleRank {
    int64_t userId;
    char name[32];
    uint32_t battlePower, score;
};
struct MSG_RESP_CONSORTIA_BATTLE_RANK {  // 3105: this season; 3118: the last one
    static constexpr int RanksAPage = 10;

    Head<MSG_RESP_CONSORTIA_BATTLE_RANK, 3105, 3118> head;
    uint8_t unused4[12];
    uint32_t guildId;
    uint8_t result;       // a `GuildBattleRefusal`
    uint8_t page, total;  // `total`: all members of the guild, not pages
    uint8_t unused23;
    GuildBattleRank ranks[RanksAPage];
};

struct ConsortiaBattleMember {
    int64_t userId;
    char name[32];  // empty if the server hides it
    uint32_t battlePower;
    uint8_t unused44[4];
};
struct MSG_RESP_CONSORTIA_BATTLE_MEMBER {  // sent in parts, the last one with `last` set
    Head<MSG_RESP_CONSORTIA_BATTLE_MEMBER, 3107> head;
    uint8_t unused4[16];
    uint8_t result;  // a `GuildBattleRefusal`
    uint8_t count;
    uint8_t last;
    uint8_t unused23;
    ConsortiaBattleMember members[20];
};

struct ConsortiaBattleReport {
    char guild[32], player[32];
    uint8_t unused64[8];
    int32_t secondsAgo;
    uint32_t points;    // that the guild got for holding the attacked town; 0: the town was lost
    uint8_t destroyed;  // contains stars and percent: `starsOf` and `percentOf` read them
    uint8_t read;
    uint8_t banner;
    uint8_t unused83[5];
};
struct MSG_RESP_CONSORTIA_BATTLE_REPORT {  // sent in parts, the last one with `last` set
    Head<MSG_RESP_CONSORTIA_BATTLE_REPORT, 3120> head;
    uint8_t last;
    uint8_t count;
    uint8_t unused6[2];
    ConsortiaBattleReport reports[10];
    int16_t held, fallen;  // attacks on the guild's towns that have failed, and that have won stars
};

// --- An attack

struct MSG_RESP_CONSORTIA_BATTLE {
    // The reasons are those of GuildBattleRefusal, but some have other numbers.
    enum Result : uint8_t {
        Begins = 0,
        NotRunning = 1,
        GuildIsGone = 2,
        NotQualified = 3,
        TargetIsGone = 4,
        TargetIsHome = 5,
        NoAttackLeft = 6,
        TargetIsFought = 7
    };
    Head<MSG_RESP_CONSORTIA_BATTLE, 3109> head;
    uint8_t unused4[12];
    int64_t target;
    uint32_t storage;  // points that the attacker can win with stars
    uint8_t result;
    uint8_t unused29[3];
};
struct MSG_RESP_CONSORTIA_BATTLE_RESULT {
    Head<MSG_RESP_CONSORTIA_BATTLE_RESULT, 3110> head;
    uint8_t unused4[12];
    uint8_t stars;
    uint8_t counted;  // 0: the battle doesn't count, since the season was over
    uint8_t unused18[2];
    int32_t points;
};
struct MSG_RESP_CONSORTIA_BATTLE_REWARD {
    enum Result : uint8_t { Given = 0, Nothing = 1 };
    Head<MSG_RESP_CONSORTIA_BATTLE_REWARD, 3113> head;
    uint8_t result;
    uint8_t unused5[11];
    uint32_t honor, score;
};

// --- Requests

// 3100: requests the season's times; 3102: its scores; 3112: the player's rewards; 3115: the last season's
// results.
struct MSG_REQUEST_CONSORTIA_BATTLE_PLAIN {
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
};
// 3104: requests a guild's ranks; 3106: its members; 3117: its ranks of the last season.
struct MSG_REQUEST_CONSORTIA_BATTLE_GUILD {
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t page;
    uint8_t unused21[3];
};
struct MSG_REQUEST_CONSORTIA_BATTLE {
    Head<MSG_REQUEST_CONSORTIA_BATTLE, 3108> head;
    uint32_t sequence;
    int64_t userId, target;
    uint8_t revives;  // 1: the player first pays to revive dead heroes
    uint8_t unused25[7];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_CONSORTIA_BATTLE_TIME) == 32 && sizeof(MSG_RESP_CONSORTIA_BATTLE_INFO) == 304 &&
              sizeof(MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE) == 220 &&
              sizeof(MSG_RESP_CONSORTIA_BATTLE_RANK) == 504 && sizeof(ConsortiaBattleMember) == 48 &&
              offsetof(MSG_RESP_CONSORTIA_BATTLE_MEMBER, members) == 24 &&
              sizeof(MSG_RESP_CONSORTIA_BATTLE_REPORT) == 892 && sizeof(MSG_RESP_CONSORTIA_BATTLE) == 32 &&
              sizeof(MSG_RESP_CONSORTIA_BATTLE_RESULT) == 24 &&
              sizeof(MSG_RESP_CONSORTIA_BATTLE_REWARD) == 24);
static_assert(sizeof(MSG_REQUEST_CONSORTIA_BATTLE_PLAIN) == 16 &&
              sizeof(MSG_REQUEST_CONSORTIA_BATTLE_GUILD) == 24 && sizeof(MSG_REQUEST_CONSORTIA_BATTLE) == 32);

constexpr uint8_t OwnRankPage = 255;  // in requests: the page that contains the player

// Returns the bonus on a guild's reward in percent. `place` is the guild's place in its group, from 0.
constexpr int guildBattleBonus(size_t place) {
    constexpr int percent[] = {50, 30, 20, 10};
    return place < std::size(percent) ? percent[place] : 0;
}

// Returns how many percent of the points in a town an attacker gets for his stars.
constexpr int guildBattleShare(int stars) {
    constexpr int percent[] = {0, 50, 70, 100};
    return percent[std::clamp(stars, 0, 3)];
}

// `page`: from 0, or `OwnRankPage`.
void RequestConsortiaBattleTime();  // requests when the season ends, and the player's rewards
void RequestConsortiaBattleInfo();  // requests the scores and opponents of this season
void RequestConsortiaBattleRank(uint32_t guildId, uint8_t page);
void RequestConsortiaBattleMember(uint32_t guildId);  // requests the members with their battle power
// Attacks a player's town. `revives`: the player first pays to revive dead heroes.
void RequestConsortiaBattle(int64_t target, bool revives);
void RequestConsortiaBattleReward();  // collects the rewards
void RequestConsortiaBattleReport();  // requests the attacks on the guild's towns
// These request the results of the last season, while no season runs.
void RequestConsortiaBattleInfoInactive();
void RequestConsortiaBattleRankInactive(uint32_t guildId, uint8_t page);
