// Soul arms as they go over the wire.
#pragma once

#include <cstdint>

// One that the player owns.
struct SoulArmsInfoNode {
    uint16_t id;
    uint8_t level;
    uint8_t advanced;
    uint8_t refineCount;
    uint8_t markCount;
    uint16_t skill;  // 0: none
    uint16_t refines[6];
    uint16_t marks[5];  // the hero families that wear it
};
static_assert(sizeof(SoulArmsInfoNode) == 30);

// One that a hero of an enemy's base wears.
struct EctypeSoulArms {
    uint16_t id;  // 0: none
    uint16_t skill;
    uint16_t hero;
    uint8_t level;
    uint8_t refineCount;
    uint16_t refines[6];
};
static_assert(sizeof(EctypeSoulArms) == 20);
