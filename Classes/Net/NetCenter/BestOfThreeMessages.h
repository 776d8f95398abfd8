// Best of three: a season of matches between line-ups of heroes, each over up to three rounds. Message.h
// explains the values that heroes have in all modes.
#pragma once

#include <array>
#include <cstddef>

#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

constexpr int Best3Rounds = 3;     // most rounds of a match; a player has a line-up for each
constexpr int Best3Opponents = 5;  // offered at a time
constexpr int Best3Entries = 6;    // the length of the lists in a line-up's records

struct Best3Hero {
    static constexpr int Positions = 9;  // in a line-up, counted from 1

    uint32_t exp, skillExp;
    uint16_t kind, talent;
    std::array<uint16_t, 4> posys;
    uint8_t position;
    uint8_t id;
    uint8_t posyLevel, hallow, fateLevel, protectorLevel;
    uint16_t peakLevel;

    bool hasPosition() const { return position >= 1 && position <= Positions; }
};
static_assert(sizeof(Best3Hero) == 28);

struct Best3Lineup {
    static constexpr int Most = 5;  // this many heroes may fight, though the list has room for another one

    uint8_t count;
    uint8_t spare[3];
    Best3Hero heroes[Best3Entries];
};
static_assert(sizeof(Best3Lineup) == 172);
using Best3Lineups = std::array<Best3Lineup, Best3Rounds>;

struct Best3Opponent {
    int64_t userId;
    char name[32];
    uint32_t spare;
    uint32_t score;
    uint16_t hero;  // kind of the hero whose picture is shown for the player
    uint8_t spare2[6];
};
static_assert(sizeof(Best3Opponent) == 56);

// --- Pets, soul arms and bonuses from skins of a line-up's heroes. `hero`: the id of the hero who has them

struct Best3Pets {
    uint8_t count;
    uint8_t spare[3];
    struct {
        uint32_t skillExp;
        uint16_t kind, level, hero, spare;
    } pets[Best3Entries];
};
static_assert(sizeof(Best3Pets) == 76);

struct Best3SoulArmsLineup {
    uint8_t count;
    uint8_t spare;
    EctypeSoulArms arms[Best3Entries];
};
static_assert(sizeof(Best3SoulArmsLineup) == 122);

struct Best3Skins {
    uint8_t count;
    uint8_t spare[3];
    struct {
        std::array<uint32_t, 7> skin;
        uint16_t spare;
        uint8_t hero;
        uint8_t spare2;
    } heroes[Best3Entries];
};
static_assert(sizeof(Best3Skins) == 196);

// --- Answers

struct MSG_RESP_BEST3_REMAIN_TIME {
    Head<MSG_RESP_BEST3_REMAIN_TIME, 2802> head;
    uint32_t seconds;
};

struct MSG_RESP_BEST3_INFO {
    enum Result : uint8_t { Shown = 0, NotOpen = 1 };
    Head<MSG_RESP_BEST3_INFO, 2804> head;
    uint8_t result;
    uint8_t spare[3];
    uint64_t key;   // not 0 in messages; the game sets it to 0 in its copy when it needs a new record
    uint32_t rank;  // 0: none, since the server doesn't have the player's line-ups
    uint32_t score;
    uint32_t reward;             // credits that can be collected
    uint8_t level;               // the level that belongs to `score`, from 0
    uint8_t battles, refreshes;  // how many battles and refreshes the player has used today
    uint8_t count;
    Best3Opponent opponents[Best3Opponents];
};
static_assert(sizeof(MSG_RESP_BEST3_INFO) == 312);

struct MSG_RESP_BEST3_GET_LINEUP {
    Head<MSG_RESP_BEST3_GET_LINEUP, 2806> head;
    uint32_t spare;
    int64_t userId;
    Best3Lineups lineups;
    uint8_t spare2[228];
};
static_assert(sizeof(MSG_RESP_BEST3_GET_LINEUP) == 760);

struct MSG_RESP_BEST3_SET_LINEUP {
    enum Result : uint8_t { Done = 0, NotOpen = 1, WrongLineup = 2 };
    Head<MSG_RESP_BEST3_SET_LINEUP, 2808> head;
    uint8_t result;
    uint8_t spare[11];
    Best3Lineups lineups;
};
static_assert(offsetof(MSG_RESP_BEST3_SET_LINEUP, lineups) == 16);

struct MSG_RESP_BEST3_OPPONENT_LINEUP {
    enum Result : uint8_t { Shown = 0, NotOpen = 1, OpponentGone = 2 };
    Head<MSG_RESP_BEST3_OPPONENT_LINEUP, 2810> head;
    uint8_t result;
    uint8_t spare[11];
    int64_t userId;
    Best3Lineups lineups;
    uint8_t spare2[228];
};
static_assert(sizeof(MSG_RESP_BEST3_OPPONENT_LINEUP) == 768);

struct MSG_RESP_BEST3_REFRESH {
    enum Result : uint8_t { Done = 0, NotOpen = 1, NoRefreshLeft = 2 };
    Head<MSG_RESP_BEST3_REFRESH, 2812> head;
    uint8_t result;
    uint8_t spare[11];
    uint8_t count;
    uint8_t spare2[7];
    Best3Opponent opponents[Best3Opponents];
};
static_assert(sizeof(MSG_RESP_BEST3_REFRESH) == 304);

// Sent after a won match, with new opponents.
struct MSG_RESP_BEST3_WIN_REFRESH {
    Head<MSG_RESP_BEST3_WIN_REFRESH, 2821> head;
    uint8_t spare[12];
    uint32_t score;
    uint8_t count;
    uint8_t spare2[3];
    Best3Opponent opponents[Best3Opponents];
};
static_assert(sizeof(MSG_RESP_BEST3_WIN_REFRESH) == 304);

// A page of the ranking of the players who have reached the same level.
struct MSG_RESP_BEST3_RANKING {
    enum Result : uint8_t { Shown = 0, NotOpen = 1, PageGone = 2 };
    static constexpr int EntriesAPage = 10;

    Head<MSG_RESP_BEST3_RANKING, 2814> head;
    uint8_t result;
    uint8_t level;
    uint8_t spare[6];
    uint32_t ownScore;  // 0: the player's rank earns no reward yet
    uint8_t spare2[16];
    uint32_t page;   // from 0
    uint32_t total;  // entries on all pages
    struct {
        char name[32];
        uint32_t score;
    } entries[EntriesAPage];

    int pages() const { return int(total + uint32_t(EntriesAPage) - 1) / EntriesAPage; }
};
static_assert(sizeof(MSG_RESP_BEST3_RANKING) == 400 && offsetof(MSG_RESP_BEST3_RANKING, page) == 32);

// --- A match. The records named BATTLE_OPPONENT describe the opponent, those named BATTLE_WITH_LINEUP the
// player himself; all lists have an entry for each round. Message 2827, the answer to the player's challenge,
// arrives last.

struct MSG_RESP_BEST3_BATTLE_OPPONENT {
    Head<MSG_RESP_BEST3_BATTLE_OPPONENT, 2816> head;
    uint8_t spare[12];
    Best3Lineups lineups;
    Best3Pets pets[Best3Rounds];
};
static_assert(sizeof(MSG_RESP_BEST3_BATTLE_OPPONENT) == 760);

struct MSG_RESP_BEST3_BATTLE_WITH_LINEUP {
    enum Result : uint8_t {
        Granted = 0,
        NotOpen = 1,
        NoBattleLeft = 2,
        OpponentGone = 3,
        WrongLineup = 4,
        LineupChanged = 5
    };
    Head<MSG_RESP_BEST3_BATTLE_WITH_LINEUP, 2827> head;
    uint8_t result;
    uint8_t spare[11];
    int64_t opponent;
    uint64_t spare2;
    Best3Lineups lineups;
    Best3Pets pets[Best3Rounds];
};
static_assert(sizeof(MSG_RESP_BEST3_BATTLE_WITH_LINEUP) == 776);

#pragma pack(push, 2)
struct MSG_RESP_BEST3_BATTLE_OPPONENT_EX {
    Head<MSG_RESP_BEST3_BATTLE_OPPONENT_EX, 2836> head;
    uint8_t spare[12];
    Best3SoulArmsLineup arms[Best3Rounds];
};
struct MSG_RESP_BEST3_BATTLE_WITH_LINEUP_EX {
    Head<MSG_RESP_BEST3_BATTLE_WITH_LINEUP_EX, 2840> head;
    uint8_t spare[20];
    Best3SoulArmsLineup arms[Best3Rounds];
};
#pragma pack(pop)
static_assert(offsetof(MSG_RESP_BEST3_BATTLE_OPPONENT_EX, arms) == 16 &&
              offsetof(MSG_RESP_BEST3_BATTLE_WITH_LINEUP_EX, arms) == 24);

struct MSG_RESP_BEST3_BATTLE_OPPONENT_HEROADDATTR {
    Head<MSG_RESP_BEST3_BATTLE_OPPONENT_HEROADDATTR, 2846> head;
    uint8_t spare[12];
    Best3Skins skins[Best3Rounds];
};
struct MSG_RESP_BEST3_BATTLE_WITH_LINEUP_HEROADDATTR {
    Head<MSG_RESP_BEST3_BATTLE_WITH_LINEUP_HEROADDATTR, 2850> head;
    uint8_t spare[20];
    Best3Skins skins[Best3Rounds];
};
static_assert(sizeof(MSG_RESP_BEST3_BATTLE_OPPONENT_HEROADDATTR) == 604 &&
              sizeof(MSG_RESP_BEST3_BATTLE_WITH_LINEUP_HEROADDATTR) == 612);

// Sent at the end of a round, unless the match is over.
struct MSG_RESP_BEST3_BATTLE_ROUND {
    Head<MSG_RESP_BEST3_BATTLE_ROUND, 2818> head;
    uint8_t won;   // 1: the player has won the round that has just ended
    uint8_t next;  // number of the next round: 2 or 3
};
static_assert(sizeof(MSG_RESP_BEST3_BATTLE_ROUND) == 6);

struct MSG_RESP_BEST3_BATTLE_RESULT {
    Head<MSG_RESP_BEST3_BATTLE_RESULT, 2819> head;
    std::array<uint8_t, Best3Rounds> won;  // 1: the player has won this round
    uint8_t spare;
    uint32_t score, receipts;  // gained

    bool isVictory() const { return won[0] + won[1] + won[2] >= 2; }
};
static_assert(sizeof(MSG_RESP_BEST3_BATTLE_RESULT) == 16);

// --- Rewards and limits

struct MSG_RESP_BEST3_REWARD {
    Head<MSG_RESP_BEST3_REWARD, 2824> head;
    uint8_t refused;
    uint8_t spare[11];
    uint32_t credits;  // how many credits were paid
};

// Corrects `battles` and `refreshes`, for example after the player has used a ticket for another battle.
struct MSG_RESP_BEST3_SYN_NUMBER {
    Head<MSG_RESP_BEST3_SYN_NUMBER, 2828> head;
    uint8_t spare[12];
    uint8_t battles, refreshes;  // how many battles and refreshes the player has used today
};

// --- Requests

inline void RequestBest3RemainTime() { send(request(2801)); }
void RequestBest3Info();
void RequestBest3GetLineup();
void RequestBest3SetLineup(const Best3Lineups& lineups);
void RequestBest3OpponentLineup(int64_t opponent);  // the game doesn't use this request
void RequestBest3Refresh();                         // requests other opponents
void RequestBest3Ranking(uint32_t page);            // pages count from 0
void RequestBest3Reward();
void RequestBest3Battle(int64_t opponent, const Best3Lineups& byRound);

struct MSG_REQUEST_BEST3_USER {  // messages 2803, 2805, 2811, 2823
    MsgHead head;
    uint32_t sequence;
    int64_t userId;  // the player; 0 in 2811
};
static_assert(sizeof(MSG_REQUEST_BEST3_USER) == 16);

struct MSG_REQUEST_BEST3_SET_LINEUP {
    Head<MSG_REQUEST_BEST3_SET_LINEUP, 2807> head;
    uint32_t sequence;
    uint8_t spare[44];
    Best3Lineups lineups;
};
static_assert(sizeof(MSG_REQUEST_BEST3_SET_LINEUP) == 568);

struct MSG_REQUEST_BEST3_OPPONENT_LINEUP {
    Head<MSG_REQUEST_BEST3_OPPONENT_LINEUP, 2809> head;
    uint32_t sequence;
    int64_t userId, opponent;
};
static_assert(sizeof(MSG_REQUEST_BEST3_OPPONENT_LINEUP) == 24);

struct MSG_REQUEST_BEST3_RANKING {
    Head<MSG_REQUEST_BEST3_RANKING, 2813> head;
    uint32_t sequence;
    uint64_t spare;
    uint32_t page, spare2;
};
static_assert(sizeof(MSG_REQUEST_BEST3_RANKING) == 24);

struct MSG_REQUEST_BEST3_BATTLE {
    Head<MSG_REQUEST_BEST3_BATTLE, 2826> head;
    uint32_t sequence;
    int64_t userId, opponent;
    Best3Lineups lineups;  // by round
    uint32_t spare;
};
static_assert(sizeof(MSG_REQUEST_BEST3_BATTLE) == 544);
