// Messages about the heroes' championship: its season, matches between two line-ups, and the ranking. Message.h
// explains the values that heroes have in all modes.
#pragma once

#include <array>
#include <cstddef>

#include "Classes/Net/Message.h"

// The heroes, talents and verses that this season offers, and the player's progress.
struct MSG_RESP_HERO_CHAMPIONSHIP_INFO {
    // `Player_HeroChampionship::Status` has other numbers for these phases.
    enum Phase : uint8_t { Fights = 0, Fixed = 1, Over = 2, Off = 3 };
    Head<MSG_RESP_HERO_CHAMPIONSHIP_INFO, 3651> head;
    uint32_t phaseSeconds;  // until the current phase ends
    uint8_t spare8[8];
    int32_t segment;  // the player's `ChampionshipSegment::points`
    int32_t rank;     // the player's rank; 0: none
    int32_t reward;   // the amount that he can collect
    int32_t season;   // changes with each season, while the same `map` is used again
    // The choices for line-ups: kinds of heroes, ids of talents, and rows of `T_ChampionshipPosy`.
    static constexpr int MostChoices = 20;
    uint16_t heroes[MostChoices], talents[MostChoices], posys[MostChoices];
    uint32_t seasonSeconds;  // until the season ends; in the phase `Over`, until the next one begins
    uint8_t phase, map;
    uint8_t talentCount, posyCount, heroCount;
    uint8_t attempts, purchases;  // left today; `purchases`: attempts that the player can still buy
    uint8_t boughtHeroes, boughtTalents, boughtPosys;  // how many of the locked choices he has bought
    uint8_t spare166[2];
};
static_assert(sizeof(MSG_RESP_HERO_CHAMPIONSHIP_INFO) == 168 &&
              offsetof(MSG_RESP_HERO_CHAMPIONSHIP_INFO, phase) == 156);

#pragma pack(push, 4)
// One side of a match. In requests, a hero has only `cell`, `kind`, `talent` and `posys`.
struct HeroChampionshipUserInfo {
    int64_t userId;  // -1: no player; then the name is the number of a text
    char name[32];
    struct {
        uint8_t level, cell;  // `cell`: his square, from 1 to 9
        uint16_t kind;
        uint8_t id, skillLevel;
        uint16_t talent;
        uint8_t posyLevel, padding;
        std::array<uint16_t, 4> posys;
    } heroes[6];
    int32_t segment;  // `ChampionshipSegment::points`
    uint8_t reserved[4];
    uint8_t count;
    uint8_t reserved2[7];
};

// A match begins. The heroes of `first` defend, those of `second` attack.
struct MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING {
    Head<MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING, 3658> head;
    uint32_t seed;
    uint8_t reserved[8];
    HeroChampionshipUserInfo first;
    uint8_t reserved2[4];
    HeroChampionshipUserInfo second;
    uint8_t reserved3[12];
    uint8_t map;
    uint8_t reserved4[7];
};

struct MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE {
    Head<MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE, 3652> head;
    uint32_t sequence;
    HeroChampionshipUserInfo user;  // empty if `cancels` is 1
    uint8_t spare172[4];
    uint8_t cancels;  // 1: stops the search for an opponent
    uint8_t spare177[7];
};

struct MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT {
    Head<MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT, 3661> head;
    uint8_t spare4[4];
    int64_t userId;
    int32_t segment, oldSegment;  // the player's `ChampionshipSegment::points` after and before the match
    int32_t keepsakes;            // keepsakes that the player has gained
    uint8_t spare28[4];
    int32_t result;  // above 0 won, below 0 lost
    uint8_t spare36[4];
};
#pragma pack(pop)
static_assert(sizeof(HeroChampionshipUserInfo) == 164);
static_assert(sizeof(MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING) == 368);
static_assert(sizeof(MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE) == 184 &&
              offsetof(MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE, cancels) == 176);
static_assert(sizeof(MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT) == 40);

// The answer to the request for a match. If it is `Searches`, the match follows with a message of its own.
struct MSG_RESP_HERO_CHAMPIONSHIP_BATTLE {
    enum Result : uint8_t { Searches = 0, Refused = 1, LineupIsWrong = 2 };
    Head<MSG_RESP_HERO_CHAMPIONSHIP_BATTLE, 3653> head;
    uint8_t result, ignored;  // `ignored` 1: the game ignores this answer
};

// What the player can buy with sparks: one more attempt, or one more choice for his line-up.
enum ChampionshipPurchase : uint8_t { BuyAttempt = 0, BuyHero = 1, BuyTalent = 2, BuyInscription = 3 };
struct MSG_REQUEST_HERO_CHAMPIONSHIP_BUY_NUM {
    Head<MSG_REQUEST_HERO_CHAMPIONSHIP_BUY_NUM, 3654> head;
    uint32_t sequence;
    uint8_t kind, spare9[3];  // `kind`: a `ChampionshipPurchase`
};
struct MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM {
    enum Result : uint8_t { Bought = 0, Unknown = 1, TooPoor = 2, NoMore = 3 };
    Head<MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM, 3655> head;
    uint8_t result;
    uint8_t attempts, purchases;  // as in `MSG_RESP_HERO_CHAMPIONSHIP_INFO`
    uint8_t kind;
    uint8_t boughtHeroes, boughtTalents, boughtPosys, spare11;
};
static_assert(sizeof(MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM) == 12);

struct MSG_RESP_HERO_CHAMPIONSHIP_REWARD {
    Head<MSG_RESP_HERO_CHAMPIONSHIP_REWARD, 3657> head;
    uint8_t spare4[12];
    uint8_t result, spare17[3];  // `result` 0: the reward was paid
};

enum ChampionshipRanking : int32_t { RanksPlayers = 0, RanksGuilds = 1 };
struct MSG_REQUEST_HERO_CHAMPIONSHIP_USER {  // messages 3650, 3656
    MsgHead head;
    uint32_t sequence;
    int64_t user;
};
struct MSG_REQUEST_CHAMPIONSHIP_RANKINFO {
    Head<MSG_REQUEST_CHAMPIONSHIP_RANKINFO, 3662> head;
    uint32_t sequence;
    int64_t user;
    int32_t ranking, page;  // `ranking`: a `ChampionshipRanking`; pages count from 0
    uint8_t spare24[8];
};
struct MSG_RESP_CHAMPIONSHIP_RANKINFO {
    static constexpr int EntriesAPage = 10;
    Head<MSG_RESP_CHAMPIONSHIP_RANKINFO, 3663> head;
    uint8_t spare4[12];
    int32_t ownSegment, ownRank;  // of the player or of his guild, depending on the ranking; rank 0: none
    int32_t page, total, count;   // `total`: entries on all pages; `count`: on this one
    uint8_t spare36[4];
    struct {
        char name[32];
        uint8_t spare32[8];
        int32_t segment;
        uint8_t spare44[4];
    } entries[EntriesAPage];
    int pages() const { return total > 0 ? (total + EntriesAPage - 1) / EntriesAPage : 0; }
};
static_assert(sizeof(MSG_RESP_CHAMPIONSHIP_RANKINFO) == 520);
static_assert(sizeof(MSG_REQUEST_HERO_CHAMPIONSHIP_USER) == 16);
static_assert(sizeof(MSG_REQUEST_CHAMPIONSHIP_RANKINFO) == 32);

void RequestHeroChampionshipInfo();
void RequestHeroChampionshipBattle(const HeroChampionshipUserInfo& user);  // searches for an opponent
void RequestHeroChampionshipCancelMatch();
void RequestHeroChampionshipBuyNum(uint8_t kind);  // a `ChampionshipPurchase`
void RequestHeroChampionshipReward();
void RequestHeroChampionshipUserRankInfo(int ranking, int page);  // a `ChampionshipRanking`; pages from 0
