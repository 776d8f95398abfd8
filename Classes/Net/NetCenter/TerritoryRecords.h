// What the servers send about the territory war between guilds: its phases, who holds which fort, and the
// positions of the players' line-ups.
#pragma once

#include <cstddef>
#include <cstdint>
#include <tuple>

#include "Classes/Net/Message.h"

// Rules of the war that the game and the servers share.
namespace TerritoryRules {
constexpr int WarsADay = 3;                      // a guild enrols for one at a time
constexpr int Rounds = 3, RoundSeconds = 1'200;  // each round revives the dead heroes
constexpr int Lineups = 3;                       // how many line-ups a player has
constexpr int MarchSeconds = 10;                 // from one fort to the next
}  // namespace TerritoryRules

// News for guilds about the war, as further kinds of MSG_RESP_CONSORTIACHATBRO.
enum TerritoryNews : uint8_t {
    FortTaken = 100,  // `amount`: 0 for a small fort, 1 for a large one, 2 for the castle
    FortLost = 101,
    WarOver = 102,   // `name`: the winner
    WarPlace = 103,  // `amount`: the guild's place, from 0
};

#pragma pack(push, 1)

// --- Parts of the messages

struct TerritoryConsortia {  // a guild in the war
    uint32_t guildId;
    char name[32];
    uint8_t unused36;
    uint8_t camp;  // the fort where the guild begins
    uint8_t unused38[2];
};
struct TerritoryFort {
    uint8_t fort;
    uint8_t isFought;  // whether a battle for the fort is going on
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
    uint8_t index;         // which of the player's line-ups it is, from 0
    uint8_t fort, target;  // `target`: the fort to which the line-up marches from `fort`; 0: it stays there
    uint8_t transit;       // 1: the line-up only passes through the fort, and doesn't fight for it
    uint8_t count;         // of its heroes; 0: there is no such line-up
    uint8_t unused5;
    uint16_t moveTime;  // seconds from one fort to the next; 0: the line-up isn't on its way
    TerritoryLineupHero heroes[6];

    // The fort where the line-up is, or where its march ends.
    uint8_t destination() const { return moveTime ? target : fort; }
};
struct TerritoryPetLineup {  // the pets of a line-up's heroes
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
struct TerritoryFortLineups {  // how many line-ups are at a fort
    uint8_t fort;
    uint8_t attackers;  // 0: there is no battle
    uint8_t holders;  // line-ups of the guild that holds the fort; if it has none there, the number of guards
};
struct TerritoryConsortiaRanker {  // a guild in a ranking
    uint32_t guildId;
    char name[32];
    uint32_t battlePower, forts, score;
    uint32_t banner;

    // In a war, a guild with a higher key has the better rank. The key consists of copies, since references
    // to the fields of packed records aren't possible.
    auto rankKey() const { return std::tuple(uint32_t(forts), uint32_t(score), uint32_t(battlePower)); }
};
static_assert(sizeof(TerritoryConsortia) == 40 && sizeof(TerritoryFort) == 12 &&
              sizeof(TerritoryLineupHero) == 22 && sizeof(TerritoryLineup) == 140 &&
              sizeof(TerritoryPetLineup) == 76 && sizeof(TerritoryFortLineups) == 3 &&
              sizeof(TerritoryConsortiaRanker) == 52);

// --- Phases and rankings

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
struct MSG_RESP_TERRITORY_CONSORTIA_RANK {  // the ranking of guilds in all wars
    Head<MSG_RESP_TERRITORY_CONSORTIA_RANK, 3219> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t unused17;
    uint16_t page, total;  // `page`: from 0; `total`: number of guilds on all pages
    uint8_t unused22[2];
    TerritoryConsortiaRanker guilds[10];
};
struct MSG_RESP_TERRITORY_BATTLEFIELD_RANK {  // the guilds in the latest war, and members of one of them
    struct Member {
        char name[32];
        int32_t battlePower, score;
        uint8_t unused40[8];
    };
    enum Result : uint8_t { Shown = 0, NotNow = 3 };
    Head<MSG_RESP_TERRITORY_BATTLEFIELD_RANK, 3221> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t count;         // of `guilds`
    uint16_t page, total;  // of the members; `total`: their number on all pages
    uint8_t unused22[2];
    TerritoryConsortiaRanker guilds[4];
    uint8_t unused232[8];
    Member members[10];
};
// The message ends before the unused bytes of the last member.
constexpr uint16_t TerritoryBattlefieldRankLength =
    sizeof(MSG_RESP_TERRITORY_BATTLEFIELD_RANK) -
    sizeof(MSG_RESP_TERRITORY_BATTLEFIELD_RANK::Member::unused40);

// --- The war

struct MSG_RESP_TERRITORY_ENTER {  // the answer when the player opens the map
    enum Result : uint8_t { Entered = 0, Refused = 1 };
    Head<MSG_RESP_TERRITORY_ENTER, 3205> head;
    uint8_t unused4[4];
    int64_t userId;
    uint8_t unused16[8];
    uint8_t result;
    uint8_t map;    // number of the `Stronghold`
    uint8_t rally;  // the fort where the guild's line-ups shall meet; 0: none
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
    uint8_t dead[120];  // ids of heroes who can't fight before the next round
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
struct MSG_RESP_TERRITORY_SET_LINEUP {  // the answer when the player has changed a line-up
    enum Result : uint8_t { Saved = 0, Refused = 1, Outdated = 5, LastOutdated = 7, IsFighting = 8 };
    // Whether the game doesn't know the line-up's present state. Real servers have several such results.
    bool isOutdated() const { return result >= Outdated && result <= LastOutdated; }
    Head<MSG_RESP_TERRITORY_SET_LINEUP, 3209> head;
    uint8_t unused4[12];
    uint8_t result, index, count;
    uint8_t unused19;
    TerritoryLineupHero heroes[6];
};
struct MSG_RESP_TERRITORY_MOVE {  // the answer when the player has sent a line-up to a fort
    enum Result : uint8_t { Marches = 0, Outdated = 5 };  // all others refuse the march
    // As in MSG_RESP_TERRITORY_SET_LINEUP.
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
    // Values of `left`. Above `MostLeft`, all heroes have fallen.
    static constexpr uint8_t MostLeft = 5, AllFell = 9;
    Head<MSG_RESP_TERRITORY_SELFARMYSTATUS, 3234> head;
    uint8_t unused4[12];
    uint8_t lineup;
    uint8_t won;   // 0 or 1
    uint8_t left;  // after a loss: how many of its heroes fight on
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
struct MSG_RESP_TERRITORY_RESULT {  // how the war has ended
    Head<MSG_RESP_TERRITORY_RESULT, 3225> head;
    uint8_t unused4[4];
    int64_t userId;
    uint8_t count;
    uint8_t unused17[3];
    TerritoryConsortiaRanker guilds[4];
};
struct MSG_RESP_TERRITORY_FORTINFO {  // how many line-ups are at the forts
    Head<MSG_RESP_TERRITORY_FORTINFO, 3233> head;
    uint8_t unused4[13];
    uint8_t count;
    TerritoryFortLineups forts[255];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_TERRITORY_TIME) == 32 && sizeof(MSG_RESP_TERRITORY_ENROLL) == 20 &&
              sizeof(MSG_RESP_TERRITORY_REWARD) == 20 && sizeof(MSG_RESP_TERRITORY_CONSORTIA_RANK) == 544 &&
              TerritoryBattlefieldRankLength == 712);
static_assert(sizeof(MSG_RESP_TERRITORY_ENTER) == 792 && sizeof(MSG_RESP_TERRITORY_LINEUP) == 704 &&
              sizeof(MSG_RESP_TERRITORY_LINEUP_PETINFO) == 328 &&
              sizeof(MSG_RESP_TERRITORY_SET_LINEUP) == 152 && sizeof(MSG_RESP_TERRITORY_MOVE) == 20 &&
              sizeof(MSG_RESP_TERRITORY_RALLY) == 20 && sizeof(MSG_RESP_TERRITORY_SELFARMYSTATUS) == 20 &&
              sizeof(MSG_RESP_TERRITORY_UPDATE_LINEUP) == 232 &&
              sizeof(MSG_RESP_TERRITORY_UPDATE_FORT) == 28 && sizeof(MSG_RESP_TERRITORY_RESULT) == 228 &&
              offsetof(MSG_RESP_TERRITORY_FORTINFO, forts) == 18);
