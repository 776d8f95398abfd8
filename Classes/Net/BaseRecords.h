// The buildings, soldiers and heroes of a town. Each message contains the id of the town's owner.
#pragma once

#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

struct BuildingEntry {
    // Seconds until its work is finished, negative if it produces nothing until then; 0: idle.
    int32_t workTime;
    int32_t stored;  // resources, or the id of the hero who is posted there
    uint16_t x, y;
    uint16_t id;     // the building's number in the town
    uint8_t baseId;  // the building's kind
    int8_t level;    // counts from 0; -1 during the first construction
};
static_assert(sizeof(BuildingEntry) == 16);

struct MSG_RESP_BUILDINGINFO {
    Head<MSG_RESP_BUILDINGINFO, 1303> head;
    int16_t last;  // 1: the last part of the list
    int16_t count;
    int64_t userId;
    BuildingEntry buildings[63];
};
static_assert(sizeof(MSG_RESP_BUILDINGINFO) == 1024);

struct SoldierCount {
    uint16_t soldier, count;
};

// 1401: the soldiers of one barracks; 1419: the numbers of the player's soldiers after a battle.
struct MSG_RESP_SOLDIERINFO {
    enum : uint8_t { NewlyTrained = 1 };
    Head<MSG_RESP_SOLDIERINFO, 1401, 1419> head;
    uint16_t barracks;
    uint8_t kind;  // `NewlyTrained`: only the new soldiers; otherwise the full list
    uint8_t last;  // 1: this is the last message, about the last barracks
    int64_t userId;
    int32_t count;
    SoldierCount soldiers[251];
};
static_assert(sizeof(MSG_RESP_SOLDIERINFO) == 1024);

struct MSG_RESP_SOLDIERLEVEL {
    Head<MSG_RESP_SOLDIERLEVEL, 1410> head;
    uint32_t spare4;
    int64_t userId;
    uint64_t spare16;
    int32_t seconds;    // until the upgrade is finished
    int16_t upgrading;  // the kind of soldier that is being upgraded; -1: none
    uint16_t count;
    struct {
        uint16_t soldier;
        uint8_t level;  // counts from 0
        uint8_t spare;
    } levels[248];
};
static_assert(sizeof(MSG_RESP_SOLDIERLEVEL) == 1024 && offsetof(MSG_RESP_SOLDIERLEVEL, upgrading) == 28);

struct MSG_RESP_HEROINFOEX {
    Head<MSG_RESP_HEROINFOEX, 1559> head;
    int16_t count;
    int16_t spare6;
    int64_t userId;
    int64_t spare16;
    MSG_RESP_HEROINFO_TEMPEX heroes[41];
};
static_assert(sizeof(MSG_RESP_HEROINFOEX) == 1008);
