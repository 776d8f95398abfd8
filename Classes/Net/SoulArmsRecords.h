// Records of soul arms in messages.
#pragma once

#include <cstdint>

// A soul arm of a player.
struct SoulArmsInfoNode {
    uint16_t id;  // its kind: of `SoulArmsBaseInfo`
    uint8_t level;
    uint8_t advanced;     // 1: it has had its last upgrade, the promotion. Players call it finished
    uint8_t refineCount;  // of `refines`
    uint8_t markCount;    // of `marks`
    uint16_t skill;       // of `SoulArmsSkillInfo`; 0: none
    uint16_t refines[6];  // rows of `SoulArmsRefineAttrbute`
    uint16_t marks[5];    // the families of the heroes who wear it
};
static_assert(sizeof(SoulArmsInfoNode) == 30);

// The soul arm of a hero, as some battles describe it.
struct EctypeSoulArms {
    uint16_t id;  // 0: none
    uint16_t skill;
    uint16_t hero;  // the hero's object id
    uint8_t level;
    uint8_t refineCount;
    uint16_t refines[6];
};
static_assert(sizeof(EctypeSoulArms) == 20);
