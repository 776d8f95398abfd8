// Messages about races, in which heroes fight on the Contest Green: the player's opponents, his reports, and
// the line-up that defends his rank.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

// A hero in a line-up of up to six.
struct RacingHero {
    uint16_t posys[4];
    uint16_t hero;  // the hero's kind; in requests with the player's own heroes the hero's id
    uint8_t level;  // from 1; in requests with the player's own heroes from 0
    uint8_t cell;   // the hero's cell in the line-up
    uint8_t skillLevel;
    uint8_t unused13;
    uint16_t talent;
    uint8_t posyLevel;
    uint8_t hallow;
};
static_assert(sizeof(RacingHero) == 18);

struct NewRacingEnemyInfo {
    static constexpr int32_t Practice = -1;

    int64_t userId;
    int32_t power;
    int32_t rank;   // `Practice`: a rival of the guide
    uint16_t face;  // a hero's kind
    uint8_t count;
    uint8_t unused19;
    char name[32];
    RacingHero heroes[6];
};
static_assert(sizeof(NewRacingEnemyInfo) == 160 && offsetof(NewRacingEnemyInfo, heroes) == 52);

// Further values of an opponent's heroes. In each list `hero` is the hero's kind.
struct NewRacingEnemyInfoXData {
    int64_t userId;
    struct Pet {
        uint32_t skillExp;
        uint16_t kind;
        uint8_t level;
        uint8_t unused7;
        uint16_t hero;
        uint8_t unused10[6];
    } pets[6];
    EctypeSoulArms soulArms[6];
    uint8_t petCount, soulArmsCount, bonusCount;
    uint8_t unused227;
    struct Level {
        uint16_t hero;
        uint8_t level;
        uint8_t unused3;
    };
    Level fates[6];
    struct Skin {
        uint32_t bonuses[7];
        uint16_t hero;
        uint16_t unused30;
    } skins[6];
    Level guardians[6];
    struct Peak {
        uint16_t hero, level;
    } peaks[6];
    uint8_t unused492[4];
};
static_assert(sizeof(NewRacingEnemyInfoXData) == 496 && offsetof(NewRacingEnemyInfoXData, skins) == 252 &&
              offsetof(NewRacingEnemyInfoXData, peaks) == 468);

struct NewRacingReportInfo {
    uint32_t video;
    int32_t attacked;  // not 0: the player has attacked; 0: he was attacked
    int32_t seconds;   // seconds since the race
    uint8_t unused12[4];
    int32_t change;  // of the player's rank
    char name[32];   // of the other player
    uint8_t attackerWon;

    bool won() const { return (attacked != 0) == (attackerWon != 0); }
};
static_assert(sizeof(NewRacingReportInfo) == 56);

struct MSG_RESP_NEW_RACING_INFO {
    Head<MSG_RESP_NEW_RACING_INFO, 1751> head;
    uint8_t unused4[4];
    int64_t userId;
    int32_t rank;
    int32_t seasonLeft, recoversIn;  // seconds
    uint8_t unused28;
    uint8_t left;       // races that the player has left
    uint8_t mayUseCup;  // 1: an item may be used to get another race
    uint8_t freeRefreshes;
    uint8_t unused32[2];
    uint8_t reportCount, enemyCount;
    uint8_t unused36[4];
    NewRacingEnemyInfo enemies[5];
    NewRacingReportInfo reports[3];  // oldest first
};
static_assert(sizeof(MSG_RESP_NEW_RACING_INFO) == 1008 && offsetof(MSG_RESP_NEW_RACING_INFO, reports) == 840);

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
    int32_t rank, seasonRank;
    uint8_t unused24[68];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_REWARD_INFO) == 92);

struct MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP {
    Head<MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP, 1754> head;
    uint32_t sequence;
    RacingHero heroes[6];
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
    } heroes[6];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_DEFEND_LINEUP) == 496 &&
              sizeof(MSG_RESP_NEW_RACING_DEFEND_LINEUP::Entry) == 80);

struct MSG_RESP_NEW_RACING_ADD_NUM {
    Head<MSG_RESP_NEW_RACING_ADD_NUM, 1759> head;
    uint32_t left;
    int32_t recoversIn;
};

struct MSG_RESP_NEW_RACING_BATTLE {
    enum Result : int32_t { Granted = 0, RivalHasMoved = 1, RivalFights = 2, PlaceHasMoved = 3, Rests = 4 };
    Head<MSG_RESP_NEW_RACING_BATTLE, 1761> head;
    int32_t result;
    uint8_t unused8[8];
    int64_t enemy;
    int32_t report;  // names the video of the race
    uint8_t unused28[4];
};
static_assert(sizeof(MSG_RESP_NEW_RACING_BATTLE) == 32);

struct MSG_RESP_RACINRANK {
    Head<MSG_RESP_RACINRANK, 1715> head;
    int32_t rank;
};

enum E_FrontRankType : uint8_t { FrontRacing = 0, FrontCampBoss = 1 };
// The first places of a ranking.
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
    enum Result : uint8_t { Stands = 0, HasNobody = 1, Races = 2 };  // state of the friend's line-up
    Head<MSG_RESP_FRIEND_NEW_RACING_INFO, 1767> head;
    uint8_t unused4[11];
    uint8_t result;
    uint8_t unused16[8];
    NewRacingEnemyInfo enemy;
    NewRacingEnemyInfoXData more;
};
static_assert(sizeof(MSG_RESP_FRIEND_NEW_RACING_INFO) == 680);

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

struct MSG_REQUEST_NEW_RACING_BATTLE_END {
    Head<MSG_REQUEST_NEW_RACING_BATTLE_END, 1764> head;
    uint32_t sequence;
    uint8_t unused8[20];
    int32_t result;
};
static_assert(sizeof(MSG_REQUEST_NEW_RACING_BATTLE_END) == 32);

enum E_FriendRacingResult : uint8_t { FriendRacingLost, FriendRacingWon, FriendRacingLeft };
struct MSG_REQUEST_FRIENDRACINGEND {
    Head<MSG_REQUEST_FRIENDRACINGEND, 1727> head;
    uint32_t sequence;
    int64_t userId, enemy;
    E_FriendRacingResult result;
    uint8_t unused25[7];
};
static_assert(sizeof(MSG_REQUEST_FRIENDRACINGEND) == 32);

enum E_RacingInfoMode { RacingInfo = 0, RacingFreeRefresh = 1, RacingPaidRefresh = 2 };
void RequestRacingInfo(int mode);
void RequestUpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);
void RequestRacingBattle(int64_t enemy);
void RequestRacingStart();                 // sent when the player begins the race
void RequestRacingBattleEnd(char result);  // 1: the player has won
void RequestFriendRacingEnd(int64_t enemy, E_FriendRacingResult result);

struct MSG_RESP_RACINGSNSFRIEND {
    Head<MSG_RESP_RACINGSNSFRIEND, 1717> head;
    uint8_t askedCount, offerCount;
    uint8_t unused6[10];
    int64_t asked[30];
    int64_t friends[30];
    uint8_t offers[30];  // races that each of `friends` offers
};
static_assert(offsetof(MSG_RESP_RACINGSNSFRIEND, offers) == 496);
