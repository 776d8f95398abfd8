// Records of soul arms in messages.
#pragma once

#include <cstdint>

// A soul arm of a player.
struct SoulArmsInfoNode {
    uint16_t id;
    uint8_t level;
    uint8_t advanced;  // 1: was promoted
    uint8_t refineCount;
    uint8_t markCount;
    uint16_t skill;       // 0: none
    uint16_t refines[6];  // rows of `SoulArmsRefineAttrbute`
    uint16_t marks[5];    // the families of the heroes who wear it
};
static_assert(sizeof(SoulArmsInfoNode) == 30);

// The soul arm of a hero, as some battles describe it.
struct EctypeSoulArms {
    uint16_t id;  // 0: none
    uint16_t skill;
    uint16_t hero;
    uint8_t level;
    uint8_t refineCount;
    uint16_t refines[6];
};
static_assert(sizeof(EctypeSoulArms) == 20);
