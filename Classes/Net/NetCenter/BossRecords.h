// Messages that describe a whole battle: against bosses, and against monsters and players of the Sand Table
// and the uncharted lands.
#pragma once

#include <array>

#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

// --- Fighters. Their x and y are cells of the map

struct FoeEntry {
    uint16_t x, y, talent, kind;
    uint8_t id, level;
    uint8_t skillLevel;  // counts from 0
    uint8_t spare;
};
static_assert(sizeof(FoeEntry) == 12);

struct FighterEntry {
    uint16_t x, y, kind, talent;
    std::array<uint16_t, 4> posys;
    uint8_t id, hallow, level, skillLevel, posyLevel, fateLevel, protectorLevel, spare;
    uint16_t peakLevel;
    uint8_t spare2[6];
    std::array<uint32_t, 7> skin;
};
static_assert(sizeof(FighterEntry) == 60 && offsetof(FighterEntry, skin) == 32);

struct FighterPet {
    uint32_t skillExp;
    uint16_t kind;  // 0: none
    uint16_t level, hero, spare;
};
static_assert(sizeof(FighterPet) == 12);

// --- The sand table

#pragma pack(push, 2)
struct MSG_RESP_SAND_TABLE_BATTLE {
    Head<MSG_RESP_SAND_TABLE_BATTLE, 2121> head;
    uint8_t result, spare, foeCount, ownCount;
    FoeEntry foes[9];
    FighterEntry own[9];
    uint8_t petCount, spare2[3];
    FighterPet pets[9];
    uint8_t armsCount, spare3;
    EctypeSoulArms arms[9];
};
#pragma pack(pop)
static_assert(offsetof(MSG_RESP_SAND_TABLE_BATTLE, own) == 116 &&
              offsetof(MSG_RESP_SAND_TABLE_BATTLE, arms) == 770);

struct MSG_RESP_SAND_TABLE_PVP {  // soul arms follow in another message
    Head<MSG_RESP_SAND_TABLE_PVP, 2132> head;
    uint8_t spare[44];
    uint8_t otherCount, ownCount, spare2[2];
    FighterEntry others[5], own[5];
    uint8_t otherPetCount, ownPetCount, spare3[2];
    FighterPet otherPets[5], ownPets[5];
};
static_assert(offsetof(MSG_RESP_SAND_TABLE_PVP, otherPets) == 656);

struct MSG_RESP_SAND_TABLE_PVP_EX {  // the soul arms for MSG_RESP_SAND_TABLE_PVP
    Head<MSG_RESP_SAND_TABLE_PVP_EX, 2157> head;
    uint8_t spare[12];
    uint8_t otherCount, ownCount;
    EctypeSoulArms others[9], own[9];
};
static_assert(offsetof(MSG_RESP_SAND_TABLE_PVP_EX, own) == 198);

struct MSG_RESP_SAND_TABLE_BOSS {  // soul arms follow in another message
    Head<MSG_RESP_SAND_TABLE_BOSS, 2144> head;
    uint8_t spare[44];
    int32_t maxHP, hp;
    FoeEntry boss;
    uint8_t attendantCount, friendCount, ownCount, spare2;
    FoeEntry attendants[9];
    FighterEntry friends[5], own[5];
    uint8_t friendPetCount, ownPetCount, spare3[2];
    FighterPet friendPets[5], ownPets[5];
};
static_assert(offsetof(MSG_RESP_SAND_TABLE_BOSS, boss) == 56 &&
              offsetof(MSG_RESP_SAND_TABLE_BOSS, ownPets) == 844);

struct MSG_RESP_SAND_TABLE_BOSS_EX {  // the soul arms for MSG_RESP_SAND_TABLE_BOSS
    Head<MSG_RESP_SAND_TABLE_BOSS_EX, 2156> head;
    uint8_t friendCount, ownCount;
    EctypeSoulArms friends[9], own[9];
};
static_assert(offsetof(MSG_RESP_SAND_TABLE_BOSS_EX, own) == 186);

// --- The uncharted lands

struct MSG_RESP_UNCHARTED_BATTLE {
    Head<MSG_RESP_UNCHARTED_BATTLE, 3810> head;
    uint8_t result;
    enum : uint8_t { Monsters = 0, Boss = 1 } kind;
    uint16_t sp;  // stamina that the player has left
};

// The monsters that the player has met, and their line-up. Player_Uncharted stores this record.
struct UnchartedMonsters {
    Head<UnchartedMonsters, 3808> head;
    uint8_t result, spare5;
    uint8_t count, spare7;
    uint64_t isThere;    // 0: no monsters live there
    uint16_t sp, score;  // stamina and score that a victory gives
    struct Monster {
        std::array<uint16_t, 4> posys;
        int16_t id;
        uint16_t kind;
        uint8_t level, position, skillLevel, spare;
        uint16_t talent;
        uint8_t posyLevel, hallow, petSkillLevel, petLevel;
        uint16_t pet;  // 0: none
        EctypeSoulArms arms;
        uint8_t fateLevel, protectorLevel;
        uint16_t peakLevel;
        std::array<uint32_t, 7> skin;
    } monsters[13];
};
static_assert(offsetof(UnchartedMonsters, monsters) == 20 && sizeof(UnchartedMonsters::Monster) == 76);

// --- Bosses that are fought on the map of a town

struct MSG_RESP_ENTERCONSORTIABOSS {
    Head<MSG_RESP_ENTERCONSORTIABOSS, 2287> head;
    int32_t onlyHP;  // HP of a single boss
    uint8_t spare[8];
    uint8_t boss, count;
    uint16_t spare2;
    int32_t hp[251];  // HP of each boss of a group
};
static_assert(offsetof(MSG_RESP_ENTERCONSORTIABOSS, hp) == 20);

struct MSG_RESP_CAMP_BOSS_BATTLE {
    Head<MSG_RESP_CAMP_BOSS_BATTLE, 1871> head;
    uint8_t result, skillLevel;
    uint16_t level;
    uint32_t spare;
    uint32_t boss;
    uint16_t x, spare2, y, spare3;
    int16_t repress, spare4;    // percent of the heroes' `raceBonus` that counts; 100: no change
    int16_t repressed, spare5;  // the same for their `raceResist`
    int32_t hp, maxHP;
    int32_t bonus;  // percent of the boss's usual attack
    uint16_t talent, spare6;
    // For the families of heroes that are stronger this season: percent of their usual HP and attack.
    uint32_t heroBonus;
};
static_assert(offsetof(MSG_RESP_CAMP_BOSS_BATTLE, hp) == 32 &&
              offsetof(MSG_RESP_CAMP_BOSS_BATTLE, talent) == 44 && sizeof(MSG_RESP_CAMP_BOSS_BATTLE) == 52);
