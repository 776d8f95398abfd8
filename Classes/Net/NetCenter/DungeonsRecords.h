// Messages that describe the enemy's town in dungeons, and the attackers in team dungeons. First come the
// buildings, then soldiers, heroes and pets, then soul arms. The message with the dungeon's id is the last
// one, and starts the battle. Stages of the Fog Road (ECTYPE), of the camp dungeon and of team dungeons have
// messages of their own.
//
// The `level` of a building and the `skillLevel` of a hero count from 0; the `level` of soldiers, heroes and
// pets, and the `skillLevel` of a pet, from 1. `hero` and `building` are ids within this town.
// HeroSpec.h explains the other values of heroes, such as `posys` and `hallow`.
#pragma once

#include <array>

#include "Classes/Battle/kernel/Region.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

static_assert(sizeof(EctypeBuilding) == 12);

struct MSG_RESP_ECTYPEBUILDING {  // 1804: Fog Road; 1818: camp dungeon
    Head<MSG_RESP_ECTYPEBUILDING, 1804, 1818> head;
    int16_t isLast;  // 1: this is the last message with buildings, so that what they store can be added up
    int16_t count;
    EctypeBuilding buildings[84];
};

struct MSG_RESP_TEAMDUNGEONBUILDING {
    Head<MSG_RESP_TEAMDUNGEONBUILDING, 2626> head;
    uint8_t isLast, count;  // `isLast` as above
    uint16_t spare;
    EctypeBuilding buildings[84];
};

struct MSG_RESP_ECTYPESOLDIER {  // 1805: Fog Road; 2627: team dungeon
    Head<MSG_RESP_ECTYPESOLDIER, 1805, 2627> head;
    uint16_t spare;
    int16_t count;
    struct {
        uint16_t barracks, soldier, count;
        uint8_t level, spare;
    } soldiers[127];
};

struct MSG_RESP_ECTYPEHERO {
    Head<MSG_RESP_ECTYPEHERO, 1806> head;
    int32_t count;
    struct {
        int16_t building;
        uint16_t kind;
        uint8_t level, id, skillLevel, spare;
    } heroes[127];
};

struct MSG_RESP_CAMPDUNGEONHERO {
    Head<MSG_RESP_CAMPDUNGEONHERO, 1820> head;
    uint16_t spare;
    int16_t count;
    struct {
        int16_t building;
        uint16_t kind;
        std::array<uint16_t, 4> posys;
        uint8_t level, id, skillLevel, fateLevel;
        uint16_t talent;
        uint16_t soulArms;  // the skill of the hero's soul arms
    } heroes[50];
};

struct MSG_RESP_TEAMDUNGEONHERO {
    Head<MSG_RESP_TEAMDUNGEONHERO, 2628> head;
    uint8_t count, spare;
    struct {
        uint8_t id, spare;
        uint16_t kind;
        uint8_t level, skillLevel;
        uint16_t talent;
        int16_t building;
    } heroes[101];
};

struct EctypePet {
    uint16_t skillLevel, kind, level, hero;
    uint32_t spare;
};
struct MSG_RESP_ECTYPEPET {
    Head<MSG_RESP_ECTYPEPET, 1857> head;
    int32_t count;
    EctypePet pets[84];
};
struct MSG_RESP_CAMPDUNGEONPET {
    Head<MSG_RESP_CAMPDUNGEONPET, 1821> head;
    uint16_t spare;
    int16_t count;
    EctypePet pets[84];
};

struct MSG_RESP_ECTYPESOULARMS {
    Head<MSG_RESP_ECTYPESOULARMS, 1860> head;
    int32_t count;
    EctypeSoulArms arms[50];
};

// Towers with a crew: for each quality of heroes the level of their bonus.
struct MSG_RESP_ECTYPEBUILDINGPLUS {
    Head<MSG_RESP_ECTYPEBUILDINGPLUS, 1809> head;
    uint16_t count;
    struct {
        uint16_t building;
        uint8_t levels[3], spare;
    } towers[50];
};
static_assert(sizeof(MSG_RESP_ECTYPEBUILDINGPLUS) == 306);

// --- What the attackers in team dungeons have. `hero`: an `Attacker::id`

struct MSG_RESP_TEAMDUNGEONPET {
    Head<MSG_RESP_TEAMDUNGEONPET, 2638> head;
    uint8_t spare[20];
    uint8_t count, spare2[15];
    struct {
        uint32_t skillExp;
        uint16_t kind, level, hero;
        uint8_t spare[22];
    } pets[30];
};
static_assert(offsetof(MSG_RESP_TEAMDUNGEONPET, pets) == 40);

struct MSG_RESP_TEAMDUNGEONSOULARMS {
    Head<MSG_RESP_TEAMDUNGEONSOULARMS, 2639> head;
    uint8_t spare[20];
    uint8_t count, spare2[15];
    struct {
        EctypeSoulArms arms;
        uint16_t hero;
        uint8_t spare[10];
    } arms[20];
};
static_assert(offsetof(MSG_RESP_TEAMDUNGEONSOULARMS, arms) == 40);

// The bonuses that a hero gets from skins.
struct RoomPlayerHeroAddAttr {
    uint8_t spare[8];
    uint16_t hero, spare2;
    std::array<uint32_t, 7> skin;
};
struct MSG_RESP_TEAMDUNGEONHEROADDATTR {
    Head<MSG_RESP_TEAMDUNGEONHEROADDATTR, 2644> head;
    uint8_t spare[20];
    uint8_t count, spare2[7];
    RoomPlayerHeroAddAttr heroes[20];
};
static_assert(offsetof(MSG_RESP_TEAMDUNGEONHEROADDATTR, heroes) == 32);

// --- The start of the battle

struct MSG_RESP_ECTYPEINFO {  // 1801: Fog Road; 1817: camp dungeon
    Head<MSG_RESP_ECTYPEINFO, 1801, 1817> head;
    int32_t dungeon;
};

struct MSG_RESP_TEAMDUNGEONINFO {
    Head<MSG_RESP_TEAMDUNGEONINFO, 2625> head;
    uint8_t result, spare[11];
    uint16_t dungeon;
    uint8_t spare2[6];
    uint8_t count, spare3[7];
    struct Attacker {
        int64_t owner;
        uint16_t id, spare;  // `id`: unique among the heroes of all members
        uint16_t kind, level;
        uint32_t skillExp;
        uint16_t talent;
        uint8_t posyLevel, spare2;
        std::array<uint16_t, 4> posys;
        uint8_t hallow, fateLevel, protectorLevel, spare3;
        int32_t x, y;  // in map units
        uint16_t peakLevel, spare4;
    } heroes[20];
};
static_assert(offsetof(MSG_RESP_TEAMDUNGEONINFO, heroes) == 32 &&
              sizeof(MSG_RESP_TEAMDUNGEONINFO::Attacker) == 48);
