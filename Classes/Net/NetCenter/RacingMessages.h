// Messages about races, in which heroes fight on the Contest Green: the player's opponents, his reports, and
// the line-up that defends his place in the ranking.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

constexpr size_t MostRacers = 6;  // heroes of each side

// A hero in a line-up.
struct RacingHero {
    uint16_t posys[4];  // the lines of his verses, or a rune in the first place
    uint16_t hero;      // the hero's kind; in requests with the player's own heroes the hero's id
    uint8_t level;      // from 1; in requests with the player's own heroes from 0
    uint8_t cell;       // the number of the square from which he starts, on his side of the map
    uint8_t skillLevel;
    uint8_t unused13;
    uint16_t talent;
    uint8_t posyLevel;  // his versecraft
    uint8_t hallow;     // equipment id of his relic; 0: none
};
static_assert(sizeof(RacingHero) == 18);

struct NewRacingEnemyInfo {
    static constexpr int32_t Practice = -1;

    int64_t userId;
    int32_t power;
    int32_t rank;   // `Practice`: a rival of the guide
    uint16_t face;  // the kind of the hero who is shown as his portrait
    uint8_t count;  // of `heroes`
    uint8_t unused19;
    char name[32];
    RacingHero heroes[MostRacers];
};
static_assert(sizeof(NewRacingEnemyInfo) == 160 && offsetof(NewRacingEnemyInfo, heroes) == 52);

// Further values of an opponent's heroes. In each list `hero` is the hero's kind. Heroes without a pet or
// soul arms are left out of those two lists.
struct NewRacingEnemyInfoXData {
    int64_t userId;
    struct Pet {
        uint32_t skillExp;
        uint16_t kind;
        uint8_t level;
        uint8_t unused7;
        uint16_t hero;
        uint8_t unused10[6];
    } pets[MostRacers];
    EctypeSoulArms soulArms[MostRacers];
    uint8_t petCount, soulArmsCount;
    uint8_t bonusCount;  // how many entries `fates`, `skins`, `guardians` and `peaks` have each
    uint8_t unused227;
    struct Level {
        uint16_t hero;
        uint8_t level;
        uint8_t unused3;
    };
    Level fates[MostRacers];
    struct Skin {
        uint32_t bonuses[7];  // by `HeroBonus` (HeroGrowth.h)
        uint16_t hero;
        uint16_t unused30;
    } skins[MostRacers];
    Level guardians[MostRacers];
    struct Peak {
        uint16_t hero, level;
    } peaks[MostRacers];
    uint8_t unused492[4];
};
static_assert(sizeof(NewRacingEnemyInfoXData) == 496 && offsetof(NewRacingEnemyInfoXData, skins) == 252 &&
              offsetof(NewRacingEnemyInfoXData, peaks) == 468);

// The report of a race against another player.
struct NewRacingReportInfo {
    uint32_t video;    // id of its video
    int32_t attacked;  // not 0: the player has attacked; 0: he was attacked
    int32_t seconds;   // seconds since the race
    uint8_t unused12[4];
    int32_t change;  // how many places the player has climbed; negative: how many he has fallen
    char name[32];   // of the other player
    uint8_t attackerWon;

    // Whether the player has won.
    bool won() const { return (attacked != 0) == (attackerWon != 0); }
};
static_assert(sizeof(NewRacingReportInfo) == 56);

struct MSG_RESP_NEW_RACING_INFO {
    Head<MSG_RESP_NEW_RACING_INFO, 1751> head;
    uint8_t unused4[4];
    int64_t userId;
    int32_t rank;                    // the player's place in the ranking
    int32_t seasonLeft, recoversIn;  // seconds until the season ends, and until he gets another race
    uint8_t unused28;
    uint8_t left;          // races that the player has left
    uint8_t mayUseTicket;  // 1: a `ContestTicket` may be used to get another race
    uint8_t freeRefreshes;
    uint8_t unused32[2];
    uint8_t reportCount, enemyCount;
    uint8_t unused36[4];
    NewRacingEnemyInfo enemies[5];
    NewRacingReportInfo reports[3];  // oldest first
};
static_assert(sizeof(MSG_RESP_NEW_RACING_INFO) == 1008 && offsetof(MSG_RESP_NEW_RACING_INFO, reports) == 840);

// Arrives after `MSG_RESP_NEW_RACING_INFO`, several times if there are more opponents.
struct MSG_RESP_NEW_RACING_INFO_XDATA {
    Head<MSG_RESP_NEW_RACING_INFO_XDATA, 1752> head;
    uint8_t count;
    uint8_t unused5[11];
    NewRacingEnemyInfoXData enemies[2];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_INFO_XDATA) == 1008);

struct MSG_RESP_NEW_RACING_REWARD_INFO {
    Head<MSG_RESP_NEW_RACING_REWARD_INFO, 1753> head;
    uint8_t unused4[12];
    // `rank`: the player's place among all players, for the daily reward. `seasonRank`: his place among the
    // players with his title, for the reward at the end of a season; 0: the season hasn't ended.
    int32_t rank, seasonRank;
    uint8_t unused24[68];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_REWARD_INFO) == 92);

// The heroes who defend the player's place: the request saves them, the answer contains the saved ones.
struct MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP {
    Head<MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP, 1754> head;
    uint32_t sequence;
    RacingHero heroes[MostRacers];
    uint8_t count;
    uint8_t unused117[3];
};
static_assert(sizeof(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP) == 120);

struct MSG_RESP_NEW_RACING_DEFEND_LINEUP {
    Head<MSG_RESP_NEW_RACING_DEFEND_LINEUP, 1756> head;
    int32_t count;
    int64_t userId;
    struct Entry {
        uint8_t unused0[8];
        uint16_t kind;
        uint8_t level, cell, skillLevel;
        uint8_t unused13;
        uint16_t talent;
        uint8_t unused16[4];
        uint32_t petSkillExp;
        uint16_t petKind, petLevel;  // 0: none
        uint8_t unused28[52];
    } heroes[MostRacers];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_DEFEND_LINEUP) == 496 &&
              sizeof(MSG_RESP_NEW_RACING_DEFEND_LINEUP::Entry) == 80);

struct MSG_RESP_NEW_RACING_ADD_NUM {
    Head<MSG_RESP_NEW_RACING_ADD_NUM, 1759> head;
    uint32_t left;       // races that the player has left
    int32_t recoversIn;  // seconds until he gets another race
};

struct MSG_RESP_NEW_RACING_BATTLE {
    enum Result : int32_t {
        Granted = 0,
        RivalHasMoved = 1,  // the chosen opponent has another place now
        RivalFights = 2,    // the chosen opponent is racing just now
        PlaceHasMoved = 3,  // the ranking has changed, so the game requests the opponents again
        Rests = 4,          // the Contest Green is closed
    };
    Head<MSG_RESP_NEW_RACING_BATTLE, 1761> head;
    int32_t result;
    uint8_t unused8[8];
    int64_t enemy;
    int32_t report;  // id for the video of the race
    uint8_t unused28[4];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_BATTLE) == 32);

struct MSG_RESP_RACINRANK {
    Head<MSG_RESP_RACINRANK, 1715> head;
    int32_t rank;  // the player's place in the ranking
};

enum E_FrontRankType : uint8_t { FrontRacing = 0, FrontCampBoss = 1 };
// The first places of a ranking, the best first.
struct MSG_RESP_FRONT_RANK {
    Head<MSG_RESP_FRONT_RANK, 1771> head;
    uint8_t count;
    E_FrontRankType board;
    uint8_t unused6[10];
    struct Entry {
        char name[32];
        int32_t value, number;  // for `FrontCampBoss`: the damage done, and how often the boss was beaten
    } entries[5];
};
static_assert(sizeof(MSG_RESP_FRONT_RANK) == 216);

struct MSG_RESP_FRIEND_NEW_RACING_INFO {
    enum Result : uint8_t {
        Stands = 0,     // the friend has a line-up, against which the player races
        HasNobody = 1,  // the friend has no line-up
        Races = 2,      // the friend is racing just now
    };
    Head<MSG_RESP_FRIEND_NEW_RACING_INFO, 1767> head;
    uint8_t unused4[11];
    uint8_t result;
    uint8_t unused16[8];
    NewRacingEnemyInfo enemy;
    NewRacingEnemyInfoXData extras;
};
static_assert(sizeof(MSG_RESP_FRIEND_NEW_RACING_INFO) == 680);

enum E_RacingInfoMode : uint8_t {
    RacingInfo = 0,  // requests the same opponents as before; the others request new ones
    RacingFreeRefresh = 1,
    RacingPaidRefresh = 2
};
struct MSG_REQUEST_RACINGINFO {
    Head<MSG_REQUEST_RACINGINFO, 1750> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t unused16[40];
    uint8_t mode;  // an `E_RacingInfoMode`
    uint8_t unused57[7];
};
static_assert(sizeof(MSG_REQUEST_RACINGINFO) == 64);

struct MSG_REQUEST_NEW_RACING_BATTLE {
    Head<MSG_REQUEST_NEW_RACING_BATTLE, 1760> head;
    uint32_t sequence;
    uint8_t unused8[8];
    int64_t enemy;
};

enum E_RacingResult : int32_t { RacingLost = 0, RacingWon = 1 };
struct MSG_REQUEST_NEW_RACING_BATTLE_END {
    Head<MSG_REQUEST_NEW_RACING_BATTLE_END, 1764> head;
    uint32_t sequence;
    uint8_t unused8[20];
    int32_t result;  // an `E_RacingResult`
};
static_assert(sizeof(MSG_REQUEST_NEW_RACING_BATTLE_END) == 32);

// Races against friends don't count for the ranking.
enum E_FriendRacingResult : uint8_t { FriendRacingLost, FriendRacingWon, FriendRacingLeft };
struct MSG_REQUEST_FRIENDRACINGEND {
    Head<MSG_REQUEST_FRIENDRACINGEND, 1727> head;
    uint32_t sequence;
    int64_t userId, enemy;
    E_FriendRacingResult result;
    uint8_t unused25[7];
};
static_assert(sizeof(MSG_REQUEST_FRIENDRACINGEND) == 32);

void RequestRacingInfo(E_RacingInfoMode mode);
void RequestUpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);  // sets its `sequence`
void RequestRacingBattle(int64_t enemy);  // challenges an opponent; the player then places his heroes
void RequestRacingStart();                // called when the heroes are placed
void RequestRacingBattleEnd(E_RacingResult result);  // also called after races against friends
void RequestFriendRacingEnd(int64_t enemy, E_FriendRacingResult result);

// For the partner's edition: races that friends in the partner's network give each other.
struct MSG_RESP_RACINGSNSFRIEND {
    Head<MSG_RESP_RACINGSNSFRIEND, 1717> head;
    uint8_t askedCount, offerCount;
    uint8_t unused6[10];
    int64_t asked[30];    // friends whom the player has asked for races
    int64_t friends[30];  // friends who offer him races
    uint8_t offers[30];   // races that each of `friends` offers
};
static_assert(offsetof(MSG_RESP_RACINGSNSFRIEND, offers) == 496);
