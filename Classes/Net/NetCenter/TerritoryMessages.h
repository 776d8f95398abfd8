// The game's requests in the territory war between guilds. `TerritoryRecords.h` has the answers.
#pragma once

#include <cstdint>

#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/TerritoryRecords.h"
#include "Classes/Net/NetCenter/TerritoryVideo.h"

#pragma pack(push, 1)
struct MSG_REQUEST_TERRITORY {  // 3200: requests the phase; 3207: leaves the map; 3232: looks at all forts
    Head<MSG_REQUEST_TERRITORY, 3200, 3207, 3232> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t unused20[4];
};
struct MSG_REQUEST_TERRITORY_ENROLL {
    Head<MSG_REQUEST_TERRITORY_ENROLL, 3202> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t unused16[81];
    uint8_t slot;  // the chosen war of the day, from 1 to `TerritoryRules::WarsADay`
    uint8_t unused98[6];
};
struct MSG_REQUEST_TERRITORY_REWARD {
    Head<MSG_REQUEST_TERRITORY_REWARD, 3222> head;
    uint32_t sequence;
    int64_t userId;
    uint16_t count;  // the `reward` of MSG_RESP_TERRITORY_TIME
    uint8_t unused18[6];
};
struct MSG_REQUEST_TERRITORY_RANK {  // 3218: guilds; 3220: guilds of this war, and members of one of them
    enum Kind : uint8_t { Page = 0, Opening = 1 };  // `Opening`: the page with which the ranking opens
    Head<MSG_REQUEST_TERRITORY_RANK, 3218, 3220> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;  // only in message 3220: the guild whose members are listed
    uint8_t kind;      // a `Kind`
    uint8_t unused21;
    uint16_t page;  // from 0; 0 for `Opening`
};
struct MSG_REQUEST_TERRITORY_ENTER {
    Head<MSG_REQUEST_TERRITORY_ENTER, 3204> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t unused16[40];
};
// 3208: changes a line-up; 3237: sends it again because its heroes have other pets now.
struct MSG_REQUEST_TERRITORY_SET_LINEUP {
    Head<MSG_REQUEST_TERRITORY_SET_LINEUP, 3208, 3237> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t index, count;
    TerritoryLineupHero heroes[6];  // only `hero` and `cell` are set
    uint8_t unused154[6];
};
struct MSG_REQUEST_TERRITORY_MOVE {
    Head<MSG_REQUEST_TERRITORY_MOVE, 3210> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t guildId;
    uint8_t lineup, fort;
    uint8_t transit;  // as in `TerritoryLineup`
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
static_assert(sizeof(MSG_REQUEST_TERRITORY) == 24 && sizeof(MSG_REQUEST_TERRITORY_ENROLL) == 104 &&
              sizeof(MSG_REQUEST_TERRITORY_REWARD) == 24 && sizeof(MSG_REQUEST_TERRITORY_RANK) == 24 &&
              sizeof(MSG_REQUEST_TERRITORY_ENTER) == 56 && sizeof(MSG_REQUEST_TERRITORY_SET_LINEUP) == 160 &&
              sizeof(MSG_REQUEST_TERRITORY_MOVE) == 24 && sizeof(MSG_REQUEST_TERRITORY_UPDATE_LINEUP) == 24 &&
              sizeof(MSG_REQUEST_TERRITORY_FORT) == 24 && sizeof(MSG_REQUEST_TERRITORY_WATCH_LOG) == 424);

// --- The timetable and rankings

void RequestTerritoryTime();                  // requests MSG_RESP_TERRITORY_TIME
void RequestTerritoryEnroll(int slot);        // `slot`: the war of the day, from 1
void RequestTerritoryReward(uint16_t count);  // `count`: as in the record
// Pages of rankings count from 0. `TerritoryOpeningPage`: the one with which the ranking opens.
constexpr int TerritoryOpeningPage = -1;
void RequestTerritoryConsortiaRank(int page);  // requests the ranking of guilds in all wars
// Requests the guilds in the latest war, and a page of this guild's members.
void RequestTerritoryBattleFieldRank(int page, uint32_t guildId);

// --- The map

void RequestTerritoryEnter();
void RequestTerritoryExit();
void RequestTerritoryFortInfo();           // requests the number of line-ups at each fort
void RequestTerritoryRally(uint8_t fort);  // where the guild shall meet; 0: nowhere

// --- Line-ups. Callers set `index`, `count` and `heroes` of a record.

void RequestTerritorySetLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record);
// Sends a line-up again because its heroes have other pets now.
void RequestTerritorySyncLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record);
// `transit`: the line-up only passes through the fort, and doesn't fight for it.
void RequestTerritoryMove(uint8_t lineup, uint8_t fort, bool transit);
void RequestTerritoryUpdateLineup(uint8_t lineup);  // requests the line-up's present state

// --- Battles to watch

// Requests the video of the battle for a fort. `lastVideo`: the number of the last one that the player has
// got; 0: none.
void RequestTerritoryWatch(uint8_t fort, uint16_t lastVideo);
// Reports that the next battle's video hasn't arrived. Callers set the record's fields after `guildId`.
void RequestTerritoryWatchLog(MSG_REQUEST_TERRITORY_WATCH_LOG record);
