// Messages about the world boss: the progress of all players together, and this player's share.
#pragma once

#include <cstddef>
#include <vector>

#include "Classes/Data/WorldActivities.h"
#include "Classes/Net/Message.h"

// How many towers with heroes can defend the town against the legion.
constexpr int MostLegionTowers = 10;

struct MSG_RESP_WORLDBOSS_INFO {
    Head<MSG_RESP_WORLDBOSS_INFO, 3301> head;
    uint8_t spare4[4];
    int64_t user;
    uint32_t secondsToOpen;
    uint8_t isOpen, leaderIsOpen, leader;
    uint8_t completed[WBActivities], spare27;  // 1: the players have reached the activity's goal
    float rate[WBActivities];                  // per cent
    uint32_t rewardSeconds[WBActivities];      // until the rewards are known
    char best[WBActivities][32];               // names of the players with the highest scores
    uint32_t leaderSeconds;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_INFO) == 192 && offsetof(MSG_RESP_WORLDBOSS_INFO, best) == 60);

#pragma pack(push, 1)
struct MSG_RESP_WORLDBOSS_SELF {
    Head<MSG_RESP_WORLDBOSS_SELF, 3302> head;
    uint16_t leaderKills, spare6;
    int64_t user, lastLegionDamage, legionDamage, leaderDamage;
    uint32_t lastScore, score, donation;
    int32_t rank[WBActivities];  // 0: no reward
    uint32_t donated[4];         // amounts of each resource
    uint16_t collected;          // a bit for each activity
    uint8_t spare86;
    uint8_t challenges[WBActivities];  // left today
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_WORLDBOSS_SELF) == 91);

// `result` of the answers when the player begins a series of games or a battle, or donates.
struct WB_Challenge {
    enum Result : uint8_t {
        Granted = 0,
        NoneLeft = 1,
        Closed = 2,
        Over = 3,
        Failed = 4,
        Refused = 5,
        TryAgain = 6
    };
};
struct MSG_RESP_WORLDBOSS_CHALLENGETRICK {  // the answer when the player starts a series of games
    Head<MSG_RESP_WORLDBOSS_CHALLENGETRICK, 3305> head;
    uint8_t result, games;
    uint16_t score;  // points for taking part
};

enum WB_TrickKind : uint8_t {
    LuckCard = 1,
    PaidChance = 2,
    HeroMemory = 3,
    TrickQuestion = 4,
    WBTricks = TrickQuestion  // how many kinds of games there are
};

struct MSG_RESP_WORLDBOSS_GETTRICKEVENT {  // the next game of the series
    Head<MSG_RESP_WORLDBOSS_GETTRICKEVENT, 3307> head;
    uint8_t result, number, spare6[2];  // `number` counts from 1
    uint32_t values[6];                 // values on the cards; for `PaidChance` the lowest and the highest
    uint32_t kind;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_GETTRICKEVENT) == 36);

struct MSG_RESP_WORLDBOSS_DEALTRICKEVENT {  // the result of a game
    Head<MSG_RESP_WORLDBOSS_DEALTRICKEVENT, 3309> head;
    int32_t points;
    uint32_t score;  // the player's total score
    uint8_t kind;
    uint8_t outcome;  // for `PaidChance` the rate in percent; for questions whether the answer was right
    uint8_t result, spare15;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_DEALTRICKEVENT) == 16);

// The two battles: the legion attacks the player's town, and the player's heroes fight the leader.
enum WB_LegionKind : uint8_t { LegionDefence = 0, LegionLeader = 1 };
struct MSG_RESP_WORLDBOSS_LEGIONSTART {
    Head<MSG_RESP_WORLDBOSS_LEGIONSTART, 3315> head;
    uint8_t kind, result;
};
#pragma pack(push, 4)
struct MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT {
    Head<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT, 3317> head;
    uint16_t kills, spare6;
    int64_t damage;
    uint8_t kind, spare17[3];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT) == 20);

struct MSG_RESP_WORLDBOSS_DONATERES {
    Head<MSG_RESP_WORLDBOSS_DONATERES, 3311> head;
    uint8_t spare4[4];
    uint32_t donation;
    uint32_t donated[4];
    uint8_t rate, result;  // `rate`: in percent; above 100 there is a bonus
    uint16_t bonus;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_DONATERES) == 32);

struct MSG_RESP_WORLDBOSS_RANKINFO {
    Head<MSG_RESP_WORLDBOSS_RANKINFO, 3319> head;
    uint32_t activity;
    uint8_t spare8[8];
    int64_t ownValue;
    int32_t page, total;
    int32_t ownRank;  // 0: none; `Counted`: not known yet
    static constexpr int32_t Counted = -1;
    int32_t count;
    struct Entry {
        char name[32];
        uint8_t spare32[8];
        int64_t value;
        uint32_t rank;  // sets the reward, except for donations, where `value` does
        uint16_t kills, spare54;
    } entries[10];
    uint16_t ownKills;
    uint8_t spare602[6];

    static constexpr int EntriesAPage = 10;
    int pages() const { return (std::max(total, 0) + EntriesAPage - 1) / EntriesAPage; }
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_RANKINFO) == 608);

struct MSG_RESP_WORLDBOSS_GAINREWARD {
    enum Result : uint8_t {
        Given = 0,
        StillRuns = 1,
        IsCounted = 2,
        TakenAlready = 3,
        Failed = 4,
        NoRoom = 5
    };
    Head<MSG_RESP_WORLDBOSS_GAINREWARD, 3321> head;
    uint8_t spare4[21], result;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_GAINREWARD) == 26);

struct MSG_RESP_WORLDBOSS_CHALLENGENUM {  // attempts that are left today
    Head<MSG_RESP_WORLDBOSS_CHALLENGENUM, 3324> head;
    uint8_t spare4[12], legion, trick, leader;
};

// --- Requests

struct MSG_REQUEST_WORLDBOSS_INFO {
    Head<MSG_REQUEST_WORLDBOSS_INFO, 3300> head;
    uint32_t sequence;
    uint8_t spare8[8], flag, spare17[7];  // `flag`: always 1
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_INFO) == 24);
// What the player has chosen in a game: for `HeroMemory` a hero and his skill, for `TrickQuestion` a question
// and its answer. The other games send 0.
struct TrickChoice {
    uint32_t asked, answer;
};
struct MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT {
    Head<MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT, 3308> head;
    uint32_t sequence;
    TrickChoice choice;
    uint8_t kind, spare17[3];
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT) == 20);
struct MSG_REQUEST_WORLDBOSS_DONATERES {
    Head<MSG_REQUEST_WORLDBOSS_DONATERES, 3310> head;
    uint32_t sequence, amount;
    uint8_t resource, spare13[3];  // from 1
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_DONATERES) == 16);
struct WBBuildingPosInfo {
    uint16_t building;
    uint8_t x, y;
};
// the player's town for the battle against the legion, sent in parts
struct MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO {
    Head<MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO, 3312> head;
    uint32_t sequence;
    int64_t user;
    uint8_t part, parts;  // from 1
    uint16_t count;
    WBBuildingPosInfo buildings[201];
    static constexpr size_t Most = 200;
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO) == 824);
#pragma pack(push, 1)
struct WBBuildingBindHero {
    uint16_t building;
    uint8_t count, heroes[5];
};
struct MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO {  // the heroes in these buildings
    Head<MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO, 3313> head;
    uint32_t sequence;
    uint8_t count, spare9;
    WBBuildingBindHero buildings[80];
    uint8_t spare650[2];
};
#pragma pack(pop)
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO) == 652);
struct MSG_REQUEST_WORLDBOSS_LEGIONSTART {  // sent after the line-up
    Head<MSG_REQUEST_WORLDBOSS_LEGIONSTART, 3314> head;
    uint32_t sequence;
    uint8_t kind, spare9[3];
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_LEGIONSTART) == 12);
struct MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP {
    Head<MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP, 3316> head;
    uint32_t sequence;
    int64_t user, damage;
    uint8_t kind, spare25[7];
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP) == 32);
struct MSG_REQUEST_WORLDBOSS_ACTIVITY {  // 3318: requests the ranking of an activity; 3320: takes its reward
    Head<MSG_REQUEST_WORLDBOSS_ACTIVITY, 3318, 3320> head;
    uint32_t sequence;
    int64_t user;
    uint32_t activity;
    int32_t page;  // from 0; -1: the page with the player himself
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_ACTIVITY) == 24);

void RequestWorldBossInfo();
inline void RequestChallengeTrick() { send(request(3304)); }
inline void RequestGetTrickEvent() { send(request(3306)); }
void RequestDealTrickEvent(WB_TrickKind kind, TrickChoice choice);
void RequestWorldBossBuildingPosInfo(const std::vector<WBBuildingPosInfo>& buildings);
void RequestWorldBossBuildingBindHero(const std::vector<WBBuildingBindHero>& buildings);
void RequestWorldBossLegionStart(WB_LegionKind kind, const std::vector<int32_t>& heroes);
void RequestWorldBossLegionAttackHP(int64_t damage);
void RequestDonateres(int resource, uint32_t amount);
// `activity` is a WB_ActivityType.
void RequestWorldBossRank(int activity, int page);
void RequestWorldGainReward(int activity);
