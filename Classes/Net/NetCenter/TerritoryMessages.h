// Messages about the territory war between guilds: its phases, who holds which fort, and the positions of the
// players' line-ups.
#pragma once

#include <algorithm>
#include <array>

#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

// Rules of the war that the game and the servers share.
namespace TerritoryRules {
constexpr int WarsADay = 3;                      // a guild enrols for one at a time
constexpr int Rounds = 3, RoundSeconds = 1'200;  // each round revives the dead heroes
constexpr int Lineups = 3;                       // how many line-ups a player has
constexpr int MarchSeconds = 10;                 // from one fort to the next
}  // namespace TerritoryRules

// The video of a battle for a fort.
struct TerritoryBattleVideoEx {
    struct HeroEntry {
        uint16_t pet, petLevel;
        uint8_t id, attribute;
        uint16_t kind;
        uint8_t level, skillLevel;
        uint16_t talent;
        std::array<uint16_t, 4> posys;
        uint8_t posyLevel, position, fateLevel, protectorLevel;
        uint16_t peakLevel;
        EctypeSoulArms soulArms;
        uint8_t reserved[6];
    };
    struct Wounded {  // a hero who was hurt in the battle before
        uint8_t hero, reserved;
        uint16_t mp;
        int32_t hp;
    };
    uint16_t number;  // counts the battles for the fort in this war, from 1
    uint8_t reserved[2];
    uint32_t seed;
    char attackerName[32], defenderName[32];
    uint8_t side;    // the side whose heroes are in `wounded`: 1 attacker, 2 defender
    uint8_t lineup;  // the line-up of the monsters that defend; 0: a player defends
    uint8_t attackersLeft, defendersLeft;
    uint8_t attackerCount, defenderCount, woundedCount;
    uint8_t reserved2[5];
    HeroEntry attackers[6];
    uint8_t defenders[308];  // `HeroEntry`, too, but the last one is incomplete: read them with `defender`
    Wounded wounded[6];

    HeroEntry defender(size_t i) const {
        HeroEntry entry{};
        if (const size_t at = i * sizeof entry; at < sizeof defenders)
            std::memcpy(&entry, defenders + at, std::min(sizeof entry, sizeof defenders - at));
        return entry;
    }
};
static_assert(sizeof(TerritoryBattleVideoEx) == 752);

// The bonuses from skins, in the order of the heroes in the video.
struct TerritoryBattleVideoHeroAddAttr {
    uint16_t number;
    uint8_t reserved[6];
    uint32_t attackers[6][8], defenders[6][8];
};

#pragma pack(push, 1)
struct TerritoryConsortia {
    uint32_t guildId;
    char name[32];
    uint8_t unused36;
    uint8_t camp;  // the fort where the guild begins
    uint8_t unused38[2];
};
struct TerritoryFort {
    uint8_t fort;
    uint8_t isFought;
    uint8_t unused2[2];
    uint32_t attacker, holder;  // the ids of the guilds; 0: none
};
struct TerritoryLineupHero {
    uint16_t kind;
    uint8_t unused2[10];
    uint8_t hero;
    uint8_t unused13[4];
    uint8_t cell;  // the hero's square, from 1 to 9
    uint8_t unused18[4];
};
struct TerritoryLineup {
    uint8_t index;
    uint8_t fort, target;  // `target`: the fort to which the line-up marches from `fort`; 0: it stays there
    uint8_t mark;          // 1: the line-up only passes through the fort, and doesn't fight for it
    uint8_t count;
    uint8_t unused5;
    uint16_t moveTime;  // seconds from one fort to the next; 0: the line-up isn't on its way
    TerritoryLineupHero heroes[6];
};
struct TerritoryPetLineup {
    struct Entry {
        uint8_t unused0[6];
        uint16_t pet;
        uint8_t unused8[2];
        uint8_t hero;
        uint8_t unused11;
    };
    uint8_t index, count;
    Entry pets[6];
    uint8_t unused74[2];
};
struct TerritoryFortInfo3 {  // how many line-ups are at a fort; without any, `holders` counts its guards
    uint8_t fort, attackers, holders;
};
struct TerritoryConsortiaRanker {
    uint32_t guildId;
    char name[32];
    uint32_t battlePower, forts, score;
    uint32_t banner;
};
static_assert(sizeof(TerritoryConsortia) == 40 && sizeof(TerritoryFort) == 12 &&
              sizeof(TerritoryLineupHero) == 22 && sizeof(TerritoryLineup) == 140 &&
              sizeof(TerritoryPetLineup) == 76 && sizeof(TerritoryConsortiaRanker) == 52);

// --- Phases and rankings

// News for guilds about the war, as further kinds of MSG_RESP_CONSORTIACHATBRO.
enum TerritoryNews : uint8_t {
    FortTaken = 100,  // `amount`: the size of the fort, from 0
    FortLost = 101,
    WarOver = 102,   // `name`: the winner
    WarPlace = 103,  // `amount`: the guild's place, from 0
};

struct MSG_RESP_TERRITORY_TIME {
    // The phases, in their order. `Waits`: the pause after a war, or a war without this guild. `Enrols`:
    // guilds can enrol. `Closed`: it is too late to enrol, or this guild has enrolled. `Fights`: the war.
    enum Phase : uint8_t { Waits = 0, Enrols = 1, Closed = 2, Fights = 3 };
    Head<MSG_RESP_TERRITORY_TIME, 3201> head;
    uint8_t unused4[4];
    int64_t userId;
    uint32_t seconds;  // until the next phase
    uint8_t phase;
    uint8_t unused21;
    uint16_t reward;                              // how many prizes the player can collect
    uint16_t enrolled[TerritoryRules::WarsADay];  // number of guilds, for each war of the day
    uint8_t unused30[2];
};
struct MSG_RESP_TERRITORY_ENROLL {
    enum Result : uint8_t { Enrolled = 0, TooLate = 1, NotAllowed = 2 };
    Head<MSG_RESP_TERRITORY_ENROLL, 3203> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t unused17[3];
};
struct MSG_RESP_TERRITORY_REWARD {  // the answer when the player collects his prizes
    enum Result : uint8_t { Given = 0, Nothing = 1 };
    Head<MSG_RESP_TERRITORY_REWARD, 3223> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t unused17[3];
};
struct MSG_RESP_TERRITORY_CONSORTIA_RANK {
    Head<MSG_RESP_TERRITORY_CONSORTIA_RANK, 3219> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t unused17;
    uint16_t page, total;
    uint8_t unused22[2];
    TerritoryConsortiaRanker guilds[10];
};
struct MSG_RESP_TERRITORY_BATTLEFIELD_RANK {
    struct Member {
        char name[32];
        int32_t battlePower, score;
        uint8_t unused40[8];
    };
    enum Result : uint8_t { Shown = 0, NotNow = 3 };
    Head<MSG_RESP_TERRITORY_BATTLEFIELD_RANK, 3221> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t count;
    uint16_t page, total;
    uint8_t unused22[2];
    TerritoryConsortiaRanker guilds[4];
    uint8_t unused232[8];
    Member members[10];  // the last entry is incomplete
};

// --- The war

struct MSG_RESP_TERRITORY_ENTER {
    Head<MSG_RESP_TERRITORY_ENTER, 3205> head;
    uint8_t unused4[4];
    int64_t userId;
    uint8_t unused16[8];
    uint8_t result;
    uint8_t map;
    uint8_t rally;  // the fort where the guild's line-ups shall meet
    uint8_t guildCount, fortCount;
    uint8_t unused29[3];
    TerritoryConsortia guilds[4];
    TerritoryFort forts[50];
};
struct MSG_RESP_TERRITORY_LINEUP {
    Head<MSG_RESP_TERRITORY_LINEUP, 3206> head;
    uint8_t unused4[4];
    int64_t userId;
    uint8_t count, deadCount;
    TerritoryLineup lineups[4];
    uint8_t dead[120];
    uint8_t unused698[6];
};
struct MSG_RESP_TERRITORY_LINEUP_PETINFO {
    Head<MSG_RESP_TERRITORY_LINEUP_PETINFO, 3239> head;
    uint8_t unused4[12];
    uint8_t count;
    uint8_t unused17[3];
    TerritoryPetLineup lineups[4];
    uint8_t unused324[4];
};
struct MSG_RESP_TERRITORY_SET_LINEUP {
    // Results from `Outdated` to `LastOutdated`: the game doesn't know the line-up's present state.
    enum Result : uint8_t { Saved = 0, Refused = 1, Outdated = 5, LastOutdated = 7, IsFighting = 8 };
    Head<MSG_RESP_TERRITORY_SET_LINEUP, 3209> head;
    uint8_t unused4[12];
    uint8_t result, index, count;
    uint8_t unused19;
    TerritoryLineupHero heroes[6];
};
struct MSG_RESP_TERRITORY_MOVE {  // the answer when the player has sent a line-up to a fort
    enum Result : uint8_t { Marches = 0, Outdated = 5 };  // all others refuse the march
    // Whether the game doesn't know the line-up's present state. Real servers have several such results.
    bool isOutdated() const {
        return result == Outdated || result == 7 || result == 8 || result == 9 || result == 11;
    }
    Head<MSG_RESP_TERRITORY_MOVE, 3211> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t lineup, fort;
    uint8_t unused19;
};
struct MSG_RESP_TERRITORY_RALLY {
    enum Result : uint8_t { Called = 0, NotAllowed = 1 };
    Head<MSG_RESP_TERRITORY_RALLY, 3215> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t fort;  // where the guild's line-ups shall meet; 0: none
    uint8_t unused18[2];
};
struct MSG_RESP_TERRITORY_SELFARMYSTATUS {  // a battle of one of the player's line-ups is over
    static constexpr uint8_t MostHeroes = 5;
    Head<MSG_RESP_TERRITORY_SELFARMYSTATUS, 3234> head;
    uint8_t unused4[12];
    uint8_t lineup;
    uint8_t won;
    uint8_t left;  // after a loss: how many of its heroes fight on; above `MostHeroes`: all have fallen
    uint8_t unused19;
};
struct MSG_RESP_TERRITORY_UPDATE_LINEUP {
    Head<MSG_RESP_TERRITORY_UPDATE_LINEUP, 3213> head;
    uint8_t unused4[4];
    int64_t userId;  // the owner of the line-up: this player or another member
    TerritoryLineup lineup;
    TerritoryPetLineup pets;
};
struct MSG_RESP_TERRITORY_UPDATE_FORT {
    Head<MSG_RESP_TERRITORY_UPDATE_FORT, 3224> head;
    uint8_t unused4[12];
    TerritoryFort fort;
};
struct MSG_RESP_TERRITORY_RESULT {
    Head<MSG_RESP_TERRITORY_RESULT, 3225> head;
    uint8_t unused4[4];
    int64_t userId;
    uint8_t count;
    uint8_t unused17[3];
    TerritoryConsortiaRanker guilds[4];
};
struct MSG_RESP_TERRITORY_FORTINFO {
    Head<MSG_RESP_TERRITORY_FORTINFO, 3233> head;
    uint8_t unused4[13];
    uint8_t count;
    TerritoryFortInfo3 forts[255];
};

// --- Battles to watch

struct MSG_RESP_TERRITORY_WATCHEX {
    Head<MSG_RESP_TERRITORY_WATCHEX, 3125> head;
    uint8_t unused4[12];
    uint32_t attacker, defender;  // ids of the guilds
    uint8_t result, fort, count;  // `count`: 0 if there is no further battle yet, else 1
    uint8_t last;                 // 1: this ends the answer to the request
    TerritoryBattleVideoEx video;
};
struct MSG_RESP_TERRITORY_WATCH_HEROADDATTR {
    Head<MSG_RESP_TERRITORY_WATCH_HEROADDATTR, 3126> head;
    uint8_t unused4[12];
    TerritoryBattleVideoHeroAddAttr skins;
};

// --- Requests

struct MSG_REQUEST_TERRITORY {  // 3200: requests the phase; 3207: leaves the map; 3232: looks at all forts
    Head<MSG_REQUEST_TERRITORY, 3200, 3207, 3232> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t unused20[4];
};
struct MSG_REQUEST_TERRITORY_MOVE {
    Head<MSG_REQUEST_TERRITORY_MOVE, 3210> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t lineup, fort;
    uint8_t transit;  // 1: the line-up only passes through the fort, and doesn't fight for it
    uint8_t unused23;
};
struct MSG_REQUEST_TERRITORY_UPDATE_LINEUP {
    Head<MSG_REQUEST_TERRITORY_UPDATE_LINEUP, 3212> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t lineup;
    uint8_t unused21[3];
};
struct MSG_REQUEST_TERRITORY_FORT {  // 3124: watches a fort's battle; 3214: calls the guild to the fort
    Head<MSG_REQUEST_TERRITORY_FORT, 3124, 3214> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t fort;
    uint8_t unused21;
    uint16_t lastVideo;  // only in message 3124: number of the last video that the player has got
};
struct MSG_REQUEST_TERRITORY_RANK {  // 3218: guilds; 3220: guilds of this war, and members of one of them
    Head<MSG_REQUEST_TERRITORY_RANK, 3218, 3220> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;  // only in message 3220: the guild whose members are listed
    uint8_t kind;      // `RankPage` or `RankOpens`
    uint8_t unused21;
    uint16_t page;
};
struct MSG_REQUEST_TERRITORY_REWARD {
    Head<MSG_REQUEST_TERRITORY_REWARD, 3222> head;
    uint32_t sequence;
    int64_t userId;
    uint16_t count;  // the `reward` of MSG_RESP_TERRITORY_TIME
    uint8_t unused18[6];
};
struct MSG_REQUEST_TERRITORY_ENROLL {
    Head<MSG_REQUEST_TERRITORY_ENROLL, 3202> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t unused16[81];
    uint8_t slot;  // the chosen war of the day, from 1 to `TerritoryRules::WarsADay`
    uint8_t unused98[6];
};
struct MSG_REQUEST_TERRITORY_ENTER {
    Head<MSG_REQUEST_TERRITORY_ENTER, 3204> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t unused16[40];
};
struct MSG_REQUEST_TERRITORY_SET_LINEUP {
    Head<MSG_REQUEST_TERRITORY_SET_LINEUP, 3208, 3237> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t index, count;
    TerritoryLineupHero heroes[6];
    uint8_t unused154[6];
};
struct MSG_REQUEST_TERRITORY_WATCH_LOG {
    Head<MSG_REQUEST_TERRITORY_WATCH_LOG, 3123> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId, attacker, defender;
    uint8_t fort;
    uint8_t unused29[3];
    uint8_t video[392];  // the first bytes of the last video
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_TERRITORY_TIME) == 32 && sizeof(MSG_RESP_TERRITORY_CONSORTIA_RANK) == 544 &&
              offsetof(MSG_RESP_TERRITORY_BATTLEFIELD_RANK, members) == 240 &&
              sizeof(MSG_RESP_TERRITORY_ENTER) == 792 && sizeof(MSG_RESP_TERRITORY_LINEUP) == 704 &&
              sizeof(MSG_RESP_TERRITORY_LINEUP_PETINFO) == 328 &&
              sizeof(MSG_RESP_TERRITORY_SET_LINEUP) == 152 &&
              sizeof(MSG_RESP_TERRITORY_UPDATE_LINEUP) == 232 &&
              sizeof(MSG_RESP_TERRITORY_UPDATE_FORT) == 28 && sizeof(MSG_RESP_TERRITORY_RESULT) == 228 &&
              offsetof(MSG_RESP_TERRITORY_FORTINFO, forts) == 18 &&
              offsetof(MSG_RESP_TERRITORY_WATCHEX, video) == 28);
static_assert(sizeof(MSG_RESP_TERRITORY_ENROLL) == 20 && sizeof(MSG_RESP_TERRITORY_REWARD) == 20 &&
              sizeof(MSG_RESP_TERRITORY_MOVE) == 20 && sizeof(MSG_RESP_TERRITORY_RALLY) == 20 &&
              sizeof(MSG_RESP_TERRITORY_SELFARMYSTATUS) == 20);
static_assert(sizeof(MSG_REQUEST_TERRITORY) == 24 && sizeof(MSG_REQUEST_TERRITORY_MOVE) == 24 &&
              sizeof(MSG_REQUEST_TERRITORY_UPDATE_LINEUP) == 24 && sizeof(MSG_REQUEST_TERRITORY_FORT) == 24 &&
              sizeof(MSG_REQUEST_TERRITORY_RANK) == 24 && sizeof(MSG_REQUEST_TERRITORY_REWARD) == 24 &&
              sizeof(MSG_REQUEST_TERRITORY_ENROLL) == 104 && sizeof(MSG_REQUEST_TERRITORY_ENTER) == 56 &&
              sizeof(MSG_REQUEST_TERRITORY_SET_LINEUP) == 160 &&
              sizeof(MSG_REQUEST_TERRITORY_WATCH_LOG) == 424);

void RequestTerritoryTime();
void RequestTerritoryEnroll(int slot);
void RequestTerritoryEnter();
void RequestTerritoryExit();
void RequestTerritorySetLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record);
// Sends a line-up again because its heroes have other pets now.
void RequestTerritorySyncLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record);
// `transit`: the line-up only passes through the fort, and doesn't fight for it.
void RequestTerritoryMove(uint8_t lineup, uint8_t fort, bool transit);
void RequestTerritoryUpdateLineup(uint8_t lineup);  // asks the server where the line-up is
void RequestTerritoryRally(uint8_t fort);           // where the guild shall meet; 0: nowhere
// Kinds of requests for a ranking: a page by its number, or the one with which the ranking opens.
enum : uint8_t { RankPage = 0, RankOpens = 1 };
void RequestTerritoryConsortiaRank(uint8_t kind, uint16_t page);
void RequestTerritoryBattleFieldRank(uint8_t kind, uint16_t page, uint32_t guildId);
void RequestTerritoryReward(uint16_t count);  // `count`: the `reward` of MSG_RESP_TERRITORY_TIME
// Requests the video of the battle for a fort. `after`: the number of the last one that the player has got.
void RequestTerritoryWatch(uint8_t fort, uint16_t after);
void RequestTerritoryFortInfo();
// Reports that the next battle's video hasn't come.
void RequestTerritoryWatchLog(MSG_REQUEST_TERRITORY_WATCH_LOG record);
