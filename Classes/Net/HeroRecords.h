// Heroes and pets as the server lists them.
#pragma once

#include <cstdint>

struct MSG_RESP_HEROINFO_TEMPEX {
    uint32_t exp;
    uint32_t skillExp;
    uint16_t reviveTime;  // seconds left; 0: alive
    uint16_t talent;
    uint16_t talent2;  // 0: none
    uint16_t kind;
    uint32_t peakExp;
    uint16_t peakLevel;
    uint8_t id;
    uint8_t spare;
};
static_assert(sizeof(MSG_RESP_HEROINFO_TEMPEX) == 24);

struct MSG_RESP_PETINFO_TEMP {
    uint32_t skillExp;
    uint16_t id;
    uint16_t cards;  // towards the next level
    uint16_t level;
    uint8_t hero;  // whose companion it is; 0: nobody's
    uint8_t spare[9];
};
static_assert(sizeof(MSG_RESP_PETINFO_TEMP) == 20);
