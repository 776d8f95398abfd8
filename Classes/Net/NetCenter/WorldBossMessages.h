// Messages about the world boss: the progress of all players together, and this player's share. Lists with
// `WBActivities` entries have one for each `WB_ActivityType`.
#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

#include "Classes/Data/WorldActivities.h"
#include "Classes/Net/Message.h"

// How many towers with heroes can defend the town against the legion.
constexpr int MostLegionTowers = 10;

// What players can donate. Lists with `WBResources` entries have the amounts in this order.
enum WB_Resource : uint8_t { WBCoins = 1, WBDew = 2, WBKeepsakes = 3, WBRibbons = 4 };
constexpr int WBResources = 4;

// --- Answers

struct MSG_RESP_WORLDBOSS_INFO {
    Head<MSG_RESP_WORLDBOSS_INFO, 3301> head;
    uint8_t spare4[4];
    int64_t user;
    uint32_t secondsToOpen;                    // while the event is closed; 0: not known
    uint8_t isOpen, leaderIsOpen;              // the whole event, and its last activity
    uint8_t leader;                            // a `T_WB_Leader::BossId`
    uint8_t completed[WBActivities], spare27;  // 1: the players have reached the activity's goal
    float rate[WBActivities];                  // how much of the goal the players have reached, in percent
    uint32_t rewardSeconds[WBActivities];      // until the rewards can be collected
    char best[WBActivities][32];               // names of the players with the highest scores
    uint32_t leaderSeconds;                    // until the leader leaves
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_INFO) == 192 && offsetof(MSG_RESP_WORLDBOSS_INFO, best) == 60);

#pragma pack(push, 1)
struct MSG_RESP_WORLDBOSS_SELF {
    Head<MSG_RESP_WORLDBOSS_SELF, 3302> head;
    uint16_t leaderKills, spare6;  // how often the leader died in the player's best battle
    int64_t user;
    int64_t lastLegionDamage, legionDamage;  // in his last battle against the legion, and in his best one
    int64_t leaderDamage;                    // in his best battle against the leader
    uint32_t lastScore, score;               // points of his last series of games, and of all series
    uint32_t donation;                       // points of all donations
    int32_t rank[WBActivities];              // 0: no reward
    uint32_t donated[WBResources];
    uint16_t collected;  // a bit for each activity whose reward he has collected
    uint8_t spare86;
    uint8_t challenges[WBActivities];  // how many are left today; donations need none
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_WORLDBOSS_SELF) == 91);

// `result` of the answers when the player begins a series of games or a battle, or donates.
struct WB_Challenge {
    enum Result : uint8_t {
        Granted = 0,
        NoneLeft = 1,  // the player has no challenges left today
        Closed = 2,    // the event isn't open
        Over = 3,      // the players have reached the activity's goal
        Failed = 4,
        Refused = 5,
        TryAgain = 6
    };
};

struct MSG_RESP_WORLDBOSS_CHALLENGETRICK {  // the answer when the player starts a series of games
    Head<MSG_RESP_WORLDBOSS_CHALLENGETRICK, 3305> head;
    uint8_t result, games;  // `games`: how many the series has
    uint16_t score;         // points for taking part
};

enum WB_TrickKind : uint8_t {
    LuckCard = 1,       // the player draws one of six cards
    PaidChance = 2,     // a random rate between two limits
    HeroMemory = 3,     // which skill does this hero have?
    TrickQuestion = 4,  // true or false?
};
constexpr int WBTricks = 4;  // how many kinds of games there are

struct MSG_RESP_WORLDBOSS_GETTRICKEVENT {  // the next game of the series
    Head<MSG_RESP_WORLDBOSS_GETTRICKEVENT, 3307> head;
    uint8_t result, number, spare6[2];  // `number` counts from 1
    // The points on the cards of `LuckCard`. For `PaidChance`, the first two are the lowest and the highest
    // rate in percent. The other games don't use them.
    uint32_t values[6];
    uint32_t kind;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_GETTRICKEVENT) == 36);

struct MSG_RESP_WORLDBOSS_DEALTRICKEVENT {  // the result of a game
    Head<MSG_RESP_WORLDBOSS_DEALTRICKEVENT, 3309> head;
    int32_t points;
    uint32_t score;  // the player's total score
    uint8_t kind;
    // For `PaidChance` the rate in percent; for `HeroMemory` and `TrickQuestion` whether the answer was
    // right.
    uint8_t outcome;
    uint8_t result, spare15;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_DEALTRICKEVENT) == 16);

// The two battles: the legion attacks the player's town, and the player's heroes fight the leader. Messages
// about battles contain this value as `kind`.
enum WB_LegionKind : uint8_t { LegionDefence = 0, LegionLeader = 1 };

struct MSG_RESP_WORLDBOSS_LEGIONSTART {
    Head<MSG_RESP_WORLDBOSS_LEGIONSTART, 3315> head;
    uint8_t kind, result;
};
#pragma pack(push, 4)
struct MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT {
    Head<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT, 3317> head;
    uint16_t kills, spare6;  // how often the leader died
    int64_t damage;
    uint8_t kind, spare17[3];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT) == 20);

struct MSG_RESP_WORLDBOSS_DONATERES {
    Head<MSG_RESP_WORLDBOSS_DONATERES, 3311> head;
    uint8_t spare4[4];
    uint32_t donation;  // as in `MSG_RESP_WORLDBOSS_SELF`
    uint32_t donated[WBResources];
    uint8_t rate, result;  // `rate`: in percent; above `UsualRate` there is a bonus
    uint16_t bonus;        // extra points
    static constexpr uint8_t UsualRate = 100;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_DONATERES) == 32);

struct MSG_RESP_WORLDBOSS_RANKINFO {
    static constexpr int EntriesAPage = 10;
    Head<MSG_RESP_WORLDBOSS_RANKINFO, 3319> head;
    uint32_t activity;
    uint8_t spare8[8];
    int64_t ownValue;                            // the player's damage, points or donations
    int32_t page, total;                         // `page`: from 0; `total`: the entries of all pages
    int32_t ownRank;                             // from 1; 0: none
    static constexpr int32_t StillCounted = -1;  // value of `ownRank`: the rank isn't known yet
    int32_t count;
    struct Entry {
        char name[32];
        uint8_t spare32[8];
        int64_t value;
        uint32_t rank;  // sets the reward, except for donations, where `value` does
        uint16_t kills, spare54;
    } entries[EntriesAPage];
    uint16_t ownKills;
    uint8_t spare602[6];

    int pages() const { return (std::max(total, 0) + EntriesAPage - 1) / EntriesAPage; }
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_RANKINFO) == 608);

struct MSG_RESP_WORLDBOSS_GAINREWARD {
    enum Result : uint8_t {
        Given = 0,
        StillRuns = 1,     // the players haven't reached the activity's goal yet
        StillCounted = 2,  // the ranking isn't final yet
        Failed = 3,
        TakenAlready = 4,
        NoRoom = 5  // the player's bag is full
    };
    Head<MSG_RESP_WORLDBOSS_GAINREWARD, 3321> head;
    uint8_t spare4[21], result;
};
static_assert(sizeof(MSG_RESP_WORLDBOSS_GAINREWARD) == 26);

struct MSG_RESP_WORLDBOSS_CHALLENGENUM {  // how many challenges are left today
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
    uint8_t resource, spare13[3];  // a `WB_Resource`
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_DONATERES) == 16);

struct WBBuildingPosInfo {
    uint16_t building;  // its object id
    uint8_t x, y;       // its cell
};
// The player's town for the battle against the legion. A large one is sent in several parts.
struct MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO {
    Head<MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO, 3312> head;
    uint32_t sequence;
    int64_t user;
    uint8_t part, parts;  // the number of this part, from 1, and how many there are
    uint16_t count;
    static constexpr size_t MostBuildings = 200;
    WBBuildingPosInfo buildings[MostBuildings + 1];  // the last one stays empty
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

struct MSG_REQUEST_WORLDBOSS_ACTIVITY {
    static constexpr int Ranking = 3318, TakeReward = 3320;  // message numbers
    Head<MSG_REQUEST_WORLDBOSS_ACTIVITY, Ranking, TakeReward> head;
    uint32_t sequence;
    int64_t user;
    uint32_t activity;
    int32_t page;  // from 0; -1: the page with the player himself
};
static_assert(sizeof(MSG_REQUEST_WORLDBOSS_ACTIVITY) == 24);

void RequestWorldBossInfo();
inline void RequestChallengeTrick() { send(request(3304)); }  // starts a series of games
inline void RequestGetTrickEvent() { send(request(3306)); }   // requests the next game of the series
void RequestDealTrickEvent(WB_TrickKind kind, TrickChoice choice);
void RequestWorldBossBuildingPosInfo(const std::vector<WBBuildingPosInfo>& buildings);
void RequestWorldBossBuildingBindHero(const std::vector<WBBuildingBindHero>& buildings);
// Starts one of the two battles. `heroes`: those who fight the leader; they are sent before either battle.
void RequestWorldBossLegionStart(WB_LegionKind kind, const std::vector<int32_t>& heroes);
void RequestWorldBossLegionAttackHP(int64_t damage);  // sent after the battle against the legion
void RequestDonateres(WB_Resource resource, uint32_t amount);
// `activity`: a `WB_ActivityType`; `page`: as in `MSG_REQUEST_WORLDBOSS_ACTIVITY`.
void RequestWorldBossRank(int activity, int page);
void RequestWorldGainReward(int activity);
